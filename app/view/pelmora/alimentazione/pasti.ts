import { leggiData } from '@/data/date'
import { dmyIsEqual } from '@/std/date'
import { adesso, oggi } from '@/std/oggi'
import { compilatoreDi, type Firmata } from '@/std/operatore'

/** What was eaten of a meal, or drunk with it: two rows make a meal. */
export interface RigaPasto extends Firmata {
  id: number
  /** 2 is Monday, 8 Sunday. */
  giornoDellaSettimana: number
  tipo: string
  /** Food, or drink. */
  tipoRecord: 'A' | 'I'
  data: string
  convalidato: boolean
  oraConvalida: string | null
  regAnnullate: boolean
  /** The picture of the quantity, such as "alimentazione-3". */
  nomeIcona: string
}

export interface Pasto {
  tipo: string
  nome: string
  righe: readonly RigaPasto[]
}

export interface Settimana {
  /** The number of the week in the year. */
  settimana: number
  inizioRange: string
  fineRange: string
  /** `first` is "T" when there is no later week, `last` when there is no earlier one. */
  first: 'T' | 'F'
  last: 'T' | 'F'
  pasti: readonly RigaPasto[]
}

export const GIORNI = ['Lunedì', 'Martedì', 'Mercoledì', 'Giovedì', 'Venerdì', 'Sabato', 'Domenica']

const NOMI: Record<string, string> = { A: 'Colazione', B: 'Pranzo', C: 'Merenda' }
export const getNomePasto = (tipo: string) => NOMI[tipo] ?? 'Cena'

const LUNEDI = 2

/** The meals of a day of the week, from Monday on, in the order in which they came. */
export function pastiDi(righe: readonly RigaPasto[], giorno: number): Pasto[] {
  const delGiorno = righe.filter(({ giornoDellaSettimana }) => giornoDellaSettimana - LUNEDI === giorno)
  const tipi = [...new Set(delGiorno.map(({ tipo }) => tipo))]
  return tipi.map((tipo) => ({ tipo, nome: getNomePasto(tipo), righe: delGiorno.filter((riga) => riga.tipo === tipo) }))
}

/** Whether a meal is of today. Only its day counts: its hour may be written by another season's clock. */
export const isToday = ({ data }: RigaPasto) => dmyIsEqual(leggiData(data)!, oggi())

/** From when on a meal may be over, whatever hour it is dated with. */
const DALLE: Record<string, number> = { A: 0, B: 11, C: 14 }
const DALLA_CENA = 17
/** Nobody can have eaten it yet. */
export const presto = (riga: RigaPasto) => isToday(riga) && adesso().getHours() < (DALLE[riga.tipo] ?? DALLA_CENA)

/** The quarters that a picture's name tells; nothing when none was recorded. */
export const quarti = (nomeIcona: string) => (/-([0-4])$/.test(nomeIcona) ? Number(nomeIcona.at(-1)) : null)

export const chiHaRegistrato = (riga: RigaPasto) => `Compilatore: ${compilatoreDi(riga)}, Ore: ${riga.oraConvalida ?? ''}`
