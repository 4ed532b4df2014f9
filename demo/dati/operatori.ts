/** A member of staff, who signs in with the password "demo". The user's code and the operator's id differ on purpose. */
export interface Operatore {
  id: number
  codUtente: number
  utente: string
  descr: string
  /** Professional figure. */
  tipo: string
  figuraProfessionale: string
  /** What the menus allow: write or only read. */
  permesso: 'S' | 'L'
  /** Organisations to choose from, by code. */
  enti: number[]
  /** Must choose a new password before going on. */
  aggiornaPwd?: boolean
  /** Gets a session cookie instead of tokens, as from an older server. */
  senzaToken?: boolean
}

const FIGURE = { I: 'Infermiere', M: 'Medico', O: 'OSS', F: 'Fisioterapista', C: 'Coordinatore' }

type Riga = [utente: string, descr: string, tipo: keyof typeof FIGURE, altro?: Partial<Operatore>]
const RIGHE: Riga[] = [
  ['infermiera', 'Cantù Giada', 'I', { enti: [201, 202] }],
  ['medico', 'Ravagnani Ettore', 'M', { enti: [201, 301] }],
  ['oss', 'Tosoni Samira', 'O'],
  ['lettura', 'Quaranta Livio', 'C', { permesso: 'L' }],
  ['scaduta', 'Zanfei Ornella', 'I', { aggiornaPwd: true }],
  ['fisioterapista', 'Morbiato Elia', 'F'],
  ['medico2', 'Stefanel Iris', 'M'],
  ['senzatoken', 'Lorenzon Piero', 'I', { senzaToken: true }],
  // On the same ward as the first one.
  ['collega', 'Brusaferro Nives', 'I'],
]

export const OPERATORI: readonly Operatore[] = RIGHE.map(([utente, descr, tipo, altro], i) => ({
  id: 501 + i,
  codUtente: 71 + i,
  utente,
  descr,
  tipo,
  figuraProfessionale: FIGURE[tipo],
  permesso: 'S',
  enti: [201],
  ...altro,
}))
