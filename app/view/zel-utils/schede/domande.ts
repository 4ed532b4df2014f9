import { numero, testo, type Campo } from '@/data/RecordStore'
import { comeScritto, traduci } from '@/std/traduci'
import type { FasciaPunteggio } from '@/view/store/Elenchi'
import type { VocePastiglia } from '@/view/zel-utils/campi/Pastiglie.vue'

/** A question of a scale: the record's field that holds its answer, its text, and a chip for each answer. */
export interface Domanda<K extends string = string> {
  name: K
  label: string
  itemsCfg: readonly VocePastiglia[]
  /** What is said when its answer is missing, in place of what the scale says of any. */
  manca?: string
  /** Its short name, where a missing answer is called by that. */
  nomeBreve?: string
  /** It may stay without an answer. */
  facoltativa?: boolean
}

/** Questions that belong together, under a title where they have one. */
export interface GruppoDomande<K extends string = string> {
  titolo?: string
  domande: readonly Domanda<K>[]
}

/** An answer whose chip shows its value, with its text beside it where it has one. */
export const risposta = (valore: string | number, label?: string): VocePastiglia => ({
  html: String(valore),
  zelInputValue: valore,
  label,
})

/** A number to answer with, from the first to the last, each with its text where there are any. */
export const voti = (da: number, a: number, testo?: (voto: number) => string) =>
  Array.from({ length: a - da + 1 }, (_, i) => risposta(String(da + i), testo?.(da + i)))

const tutte = <K extends string>(gruppi: readonly GruppoDomande<K>[]) => gruppi.flatMap(({ domande }) => domande)
const numeroDi = (valore: unknown) => Number(valore) || 0

/** The record's fields for the answers, each of the type that its chips hold. */
export const campiRisposte = <K extends string>(gruppi: readonly GruppoDomande<K>[]) =>
  Object.fromEntries(
    tutte(gruppi).map(({ name, itemsCfg }) => [name, typeof itemsCfg[0]?.zelInputValue === 'number' ? numero : testo]),
  ) as Record<K, Campo<string | number | null>>

/** The questions without an answer: those that need one, or those that may do without. */
export const risposteMancanti = <K extends string>(
  gruppi: readonly GruppoDomande<K>[],
  record: { [C in K]?: unknown },
  facoltative = false,
) => tutte(gruppi).filter(({ name, facoltativa = false }) => facoltativa === facoltative && (record[name] ?? '') === '')

/** What is said when the answer to this question is missing; nothing where the scale says the same of any. */
export const testoMancante = ({ manca, nomeBreve }: Domanda) => (nomeBreve ? `${traduci(nomeBreve)} non compilato` : manca)

/** What is said of a question that is known by its title. */
export const domandaNonCompilata = (titolo: string) =>
  comeScritto(['DOMANDA_', titolo, 'NON_COMPILATA'].map((chiave) => traduci(chiave)).join(''))

const puntiDi = ({ punti, zelInputValue }: VocePastiglia) => punti ?? numeroDi(zelInputValue)

/** What an answer counts: its points, or its value where none has points of its own; nothing when it is missing. */
const puntiRisposta = ({ itemsCfg }: Domanda, risposta: unknown) => {
  const voce = itemsCfg.find(({ zelInputValue }) => String(zelInputValue) === String(risposta ?? ''))
  if (voce) return puntiDi(voce)
  return itemsCfg.some(({ punti }) => punti !== undefined) ? 0 : numeroDi(risposta)
}

/** The sum of the answers. */
export const punteggio = <K extends string>(gruppi: readonly GruppoDomande<K>[], record: { [C in K]?: unknown }) =>
  tutte(gruppi).reduce((somma, domanda) => somma + puntiRisposta(domanda, record[domanda.name]), 0)

/** The highest sum that the answers can reach. */
export const punteggioMassimo = (gruppi: readonly GruppoDomande[]) =>
  tutte(gruppi).reduce((somma, { itemsCfg }) => somma + Math.max(...itemsCfg.map(puntiDi)), 0)

/** What a score means: where bands overlap, the later one counts. */
export const fasciaDi = (fasce: readonly FasciaPunteggio[], valore: number) =>
  fasce.findLast(({ punteggioMin, punteggioMax }) => punteggioMin <= valore && valore <= punteggioMax)
