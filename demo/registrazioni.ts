import type { Caso } from './caso'

export type Verbo = 'get' | 'list' | 'new' | 'update' | 'save' | 'delete' | 'convalida'
export type Campi = Record<string, unknown>

/** What the server keeps of every registration besides the fields that the client sends. */
export interface Registrazione extends Campi {
  id: number
  data: string
  compilatore: number
  tipoBlocco: { codice: number; valore: string; extra: string }[]
  permessiAnnulla: number[]
  deletedData: string | null
}

/** Speaks against a registration, or not: "?" asks until the client insists, "$" only warns, any other text refuses. */
export type Regola = (registrazione: Registrazione) => string | false | null | undefined

export interface TipoRegistrazione {
  /** What the addresses of its services begin with. */
  base: string
  /** The kind under which the registration header finds them; without one they are read as a list. */
  tipoTestata?: string
  /** Services whose name differs from their verb, such as `{ get: 'getWithDesc' }`; "save" creates and updates. */
  verbi?: Partial<Record<Verbo, string>>
  /** The fields of one besides those that every registration has, as `'note righe(id testo)'`: a save refuses any other. */
  campi?: string
  /** Takes a registration out of the body that it travels in, where that holds more. */
  daCorpo?: (corpo: Campi) => Campi
  /** The field that says whose they are: the stay, unless they hang on something else, such as `idTe`. */
  di?: string
  /** The field that holds the header's sub-type. */
  sottoTipo?: string
  /**
   * An invented past: one every so many days (15), so many times (12), with these fields, which may also say what the server
   * keeps; nothing where there is none. It goes back to the resident's arrival, or lies between two dates of what it hangs on.
   */
  storia?: {
    ogni?: number
    quante?: number
    campi: (caso: Caso, quando: Date, chi: number, sottoTipo: string) => Campi | null
    tra?: (chi: number) => [dal: string, al?: unknown]
    /** When there were others, such as today. */
    anche?: (chi: number) => Date[]
  }
  /** They are only created and annulled. */
  immutabile?: boolean
  /**
   * Kinds of lock under which something of a registration can still be changed: first its compiler's, then that of colleagues.
   */
  modificabili?: string
  /** Which ones the header's filter or the list lets through, by the fields that the screen adds to the query. */
  filtra?: (registrazione: Registrazione, query: URLSearchParams) => boolean
  /** What the server works out by itself whenever it is read. */
  calcola?: (registrazione: Registrazione) => Campi
  /** What the server changes by itself in a registration that is saved. */
  alSalva?: (registrazione: Registrazione) => Partial<Registrazione>
  seSalva?: Regola[]
  seAnnulla?: Regola[]
}

/** What every registration has: whose it is, how it stands, how long it is valid, and its place in the agenda. */
export const COMUNI = `
  id idRicovero data compilatore compilatoreNominativo compilatoreFigProf
  tipoBlocco(codice valore extra) permessiAnnulla deletedData
  scadenza idAgenda agenda(idVoceAgenda funzione idRicovero dataScadenza)`

export const blocco = (valore: string, extra = '') => [{ codice: 'SALPCM'.indexOf(valore) + 1, valore, extra }]

const [INFERMIERA, OSS] = [501, 503]

/** How every invented past begins, from the newest back: the nurse may edit the first, then comes one of each kind. */
export const STATI: Pick<Registrazione, 'compilatore' | 'tipoBlocco' | 'permessiAnnulla' | 'deletedData'>[] = [
  { compilatore: INFERMIERA, tipoBlocco: blocco('S') },
  { compilatore: OSS, tipoBlocco: blocco('S') },
  { compilatore: INFERMIERA, tipoBlocco: blocco('A', 'Inserita per errore') },
  { compilatore: OSS, tipoBlocco: blocco('L', 'Periodo chiuso dal coordinatore') },
  { compilatore: OSS, tipoBlocco: blocco('P', 'Morbiato Elia (Fisioterapista)') },
  {
    compilatore: OSS,
    tipoBlocco: [...blocco('S'), { codice: 7, valore: 'W', extra: 'Modificabile ancora per 6 ore' }],
    permessiAnnulla: [INFERMIERA, OSS],
  },
  { compilatore: INFERMIERA, tipoBlocco: blocco('M', 'Convalidata') },
].map((stato) => ({ permessiAnnulla: [], deletedData: null, ...stato }))
