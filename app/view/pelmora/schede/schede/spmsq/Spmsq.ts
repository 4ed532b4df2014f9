import { ciascuno, numero, spunta, testo, valore, type Campo, type RecordDi } from '@/data/RecordStore'

const VOCI = ['mms1', 'mms2', 'mms3', 'mms4', 'mms5', 'mms6', 'mms7', 'mms8', 'mms9', 'mms10'] as const
type Errori<V> = Record<(typeof VOCI)[number], V>

/** The questions, ticked where the answer was wrong. */
export const ERRORI = VOCI.map((name, i) => ({ name, label: `SPMSQ_RISPOSTA${i + 1}` }))

/** What there is in place of "T" and "F" on the server. */
const errore: Campo<'T' | 'F'> = (v) => (v === 'T' || Number(v) === 1 ? 'T' : 'F')
export const errori = (record: Errori<'T' | 'F'>) =>
  Object.fromEntries(VOCI.map((name) => [name, record[name] === 'T' ? 1 : '0'])) as Errori<1 | '0'>

/** How severe the problems of behaviour are. */
export const GRAVITA = ['F', 'M', 'T'].map((codice, i) => ({ codice, valore: `SPMSQ_RISPOSTA${15 + i}` }))

export const spmsq = {
  id: numero,
  ...ciascuno(VOCI, errore),
  nonSomministrabile: spunta,
  desc1: testo,
  vCog1: numero,
  certificatoProblComp: testo,
  desc2: testo,
  desc3: testo,
  note: testo,
  scadenza: valore,
}
export type Spmsq = RecordDi<typeof spmsq>
