import type { Registrazione } from '../registrazioni'

interface FasciaPunteggio {
  /** By default the range begins after the one before; ranges may also overlap, or leave gaps. */
  da?: number
  fino: number
  descrizione: string
  /** Weekly hours of care. */
  oreAssistenza?: number
}

/** What the server knows of an assessment scale. */
export interface Scheda {
  /** Code of its screen. */
  codice: number
  /** The kind of its registrations. */
  tipoTestata: string
  massimo: number
  /** The ranges of the score, from the lowest up. */
  fasce?: FasciaPunteggio[]
  /** What the trend shows of a registration, if it is more than the score. */
  andamento?: (registrazione: Registrazione) => object
  /** For a trend that compares registrations: a row for each item. They are sorted newest first; `idReg` is the one on screen. */
  confronto?: (registrazioni: readonly Registrazione[], idReg?: number) => object[]
  /** Measures adopted after the assessment are recorded. */
  provvedimenti?: boolean
}
