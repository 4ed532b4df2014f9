import { computed, shallowRef, watch } from 'vue'
import { Rifiuto } from '@/data/http'
import { SENZA_DESCRIZIONE } from '@/std/testi'
import type { NomeIcona } from '@/view/zel-utils/icone/icone'
import { codiceRisposta, risposte, rispostePersonalizzate, type Risposta } from '@/view/store/Risposte'

/** One of the values to choose from, as most services list them; `valore` is its text or a language key. */
export interface Opzione {
  codice: string | number
  /** Its code is the answer's own, which may be 0. */
  codiceSuo?: boolean
  valore: string
  /** Its text is the facility's own, and no key, whatever the language table has under such a word. */
  propria?: boolean
  /** The heading that it stands under, with those beside it. */
  gruppo?: string | null
  /** The icon shows where all options are in sight. */
  icona?: NomeIcona
}

/** Where a choice takes its options from: a list, or a question of the answer catalogue. */
export interface FonteOpzioni {
  /** Null as long as the list is on its way. */
  opzioni?: readonly Opzione[] | null
  /** Reads a list of its own, each time that the field appears. */
  leggi?: () => Promise<readonly Opzione[]>
  area?: number
  domanda?: number
  /** The value is the answer's own code, not its id. */
  codice?: boolean
  /** The answers as the profile has made them its own. */
  personalizzate?: boolean
}

export type StatoOpzioni =
  | { in: 'arrivo'; opzioni: readonly Opzione[] }
  | { in: 'elenco'; opzioni: readonly Opzione[] }
  | { in: 'errore'; opzioni: readonly Opzione[]; perche: string }

/** The same choice may come as a number or as its text. */
export const uguali = (a: unknown, b: unknown) => String(a ?? '') === String(b ?? '')

/** A value that is not among the options is still the record's: what shows in place of its text. */
export const fuoriElenco = (fase: StatoOpzioni['in'], codice: unknown) =>
  // A code of 0 may have been an answer's, or say that there was none: nobody knows by now.
  ({ arrivo: '…', errore: String(codice), elenco: `${codice} (non ${uguali(codice, 0) ? '' : 'più '}in elenco)` })[fase]

/**
 * What there is to choose from, and after it what was chosen all the same: the facility may have withdrawn an answer since, and
 * what was recorded stays until somebody takes it back.
 */
export const conScelte = (
  fase: StatoOpzioni['in'],
  opzioni: readonly Opzione[],
  scelte: readonly Opzione['codice'][],
): readonly Opzione[] => [
  ...opzioni,
  ...scelte
    .filter((scelta) => !opzioni.some(({ codice }) => uguali(codice, scelta)))
    // What has no codes of its own never had an answer 0: a server says so where none was given.
    .filter((scelta) => !uguali(0, scelta) || fase !== 'elenco' || opzioni.some(({ codiceSuo }) => codiceSuo))
    .map((codice) => ({ codice, valore: fuoriElenco(fase, codice), propria: true })),
]

/** An answer to choose, by its id or by its own code. */
export function opzione(risposta: Risposta, codice?: boolean): Opzione {
  const { label, descrizione, id } = risposta
  const valore = (codice && label) || descrizione || label || SENZA_DESCRIZIONE
  return { codice: codice ? codiceRisposta(risposta) : id, codiceSuo: codice, valore, propria: valore !== label }
}

/** What a choice offers, for whoever needs its texts without its field. */
export async function leggiOpzioni({ opzioni, leggi, area, domanda, codice, personalizzate }: FonteOpzioni) {
  if (opzioni || leggi) return opzioni ?? leggi!()
  const elenco = await (personalizzate ? rispostePersonalizzate : risposte)(area!, domanda!)
  return elenco.map((risposta) => opzione(risposta, codice))
}

const inArrivo = new Set<Promise<void>>()
/** All options that are being read have arrived, or are known to be missing. */
export const opzioniArrivate = () => Promise.all(inArrivo)

/** The options of a field, which arrive when they can: no value of the record waits for them or changes with them. */
export function usaOpzioni(props: FonteOpzioni) {
  const catalogo = shallowRef<StatoOpzioni>({ in: 'arrivo', opzioni: [] })

  async function carica() {
    const { leggi, area, domanda } = props
    if (!leggi && (area === undefined || domanda === undefined)) return
    const richiesta: StatoOpzioni = { in: 'arrivo', opzioni: [] }
    catalogo.value = richiesta
    let esito: StatoOpzioni
    try {
      esito = { in: 'elenco', opzioni: await leggiOpzioni(props) }
    } catch (errore) {
      esito = { in: 'errore', opzioni: [], perche: (errore instanceof Rifiuto && errore.message) || 'Il server non risponde' }
    }
    // Another question may have been asked meanwhile: then this answer is dropped.
    if (catalogo.value === richiesta) catalogo.value = esito
  }
  function leggi() {
    const lettura = carica().finally(() => inArrivo.delete(lettura))
    inArrivo.add(lettura)
    return lettura
  }
  watch(() => [props.area, props.domanda], leggi, { immediate: true })

  return {
    stato: computed<StatoOpzioni>(() => (props.opzioni ? { in: 'elenco', opzioni: props.opzioni } : catalogo.value)),
    riprova: leggi,
  }
}
