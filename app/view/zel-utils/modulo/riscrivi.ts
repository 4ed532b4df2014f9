import { nextTick } from 'vue'
import { bloccando } from '@/std/attesa'
import { clona, diversi } from '@/std/differenze'
import { letterale } from '@/std/markup'
import { Messaggio } from '@/std/messaggi'
import { comeScritto } from '@/std/traduci'
import { unisci } from '@/std/unione'
import { opzioniArrivate } from '@/view/zel-utils/campi/usaOpzioni'
import type { ControllerModulo } from './ControllerModulo'

type Valori = Record<string, unknown>
type Modulo = Pick<ControllerModulo<object>, 'record' | 'campi' | 'digitati' | 'altrui' | 'dirty'>

const DA_RICONFERMARE = 'Non è ancora salvato nulla: controllare e confermare di nuovo.'
const NULLA_DA_SALVARE = 'Di quanto scritto qui non resta nulla da salvare.'
const DA_RIPETERE = 'Controllare e ripetere il comando.'

interface Cambiamento {
  /** What has changed, and who has changed it. */
  perche: string
  chi: string
  /** The record on which the user began to write, and what it is by now. */
  da: object
  ora: object
  /** The fields that differ, and what else does, in words. */
  cambiati: readonly string[]
  altro?: readonly string[]
  /** Puts the record as it is by now into the form, as it always opens. */
  apri: () => void
}

/**
 * Somebody else has changed a record while it was on screen. The form opens as it is by now, and what was typed here is typed again
 * on top, field by field: so its own rules tell what comes of both. The changes are marked and told; false when there were any to see,
 * as nothing is done that nobody has looked at.
 */
export async function riscrivi(modulo: Modulo, { perche, chi, da, ora, cambiati, altro = [], apri }: Cambiamento) {
  const [base, mio, suo] = [da, clona(modulo.record), ora] as Valori[]
  const scriveva = modulo.dirty
  const campo = (nome: string) => [...modulo.campi].find(({ nomi }) => nomi.includes(nome))
  /** What the fields on screen say of a record, in their order: what each is called, and its value. */
  const inParole = (nomi: readonly string[], valori: Valori) =>
    new Map(
      [...modulo.campi].flatMap((suoCampo) =>
        suoCampo.nomi
          .filter((nome) => nomi.includes(nome))
          .map((nome) => [nome, [suoCampo.etichetta(), suoCampo.comeTesto(valori[nome])] as const] as const),
      ),
    )
  const riga = ([etichetta, detto]: readonly [string, string]) => `${etichetta}: ${detto}`.replace('?: ', '? ')

  const digitati = [...modulo.digitati].filter((nome) => diversi(base![nome], mio![nome]))
  const miei = inParole(digitati, mio!)
  apri()
  modulo.altrui = { chi, valori: Object.fromEntries(cambiati.map((nome) => [nome, suo![nome]])) }
  // As long as the form is theirs it tells all that they have written, also what my answers leave without a question.
  await nextTick()
  await bloccando(opzioniArrivate)
  const suoi = inParole(cambiati, suo!)
  // An answer of mine may leave a question with other answers to choose from: these are named as they were on offer.
  modulo.altrui.detti = Object.fromEntries([...suoi].map(([nome, [, detto]]) => [nome, detto]))

  const { id: _, ...uniti } = uniscili(base!, mio!, suo!)
  const scrivi = (nomi: readonly string[]) => {
    for (const nome of nomi) Object.assign(modulo.record, { [nome]: uniti[nome] })
  }
  scrivi(Object.keys(uniti).filter((nome) => !digitati.includes(nome)))
  const daScrivere = new Set(digitati)
  for (let prima = Infinity; daScrivere.size < prima;) {
    prima = daScrivere.size
    for (const nome of daScrivere) {
      await nextTick()
      const suoCampo = campo(nome)
      // A question that isn't asked, or is closed, may be opened by a later answer; what was written in a window has none by now.
      if (suoCampo ? suoCampo.chiuso() : miei.has(nome)) continue
      if (suoCampo?.nomi[0] === nome) suoCampo.riscrivi(uniti[nome])
      else scrivi([nome])
      daScrivere.delete(nome)
    }
  }
  await nextTick()
  if (!suoi.size && !altro.length) {
    modulo.altrui = null
    return true
  }

  const esclusi = [...miei].flatMap(([nome, detto]) => (campo(nome)?.chiuso() === false ? [] : `Non più chiesto: ${riga(detto)}`))
  const righe = [...new Set([...altro, ...[...suoi.values()].map(riga), ...esclusi])].map((una) => una.replace(/\s+/g, ' '))
  const poi = !scriveva ? DA_RIPETERE : modulo.dirty ? DA_RICONFERMARE : NULLA_DA_SALVARE
  await Messaggio('ATTENZIONE', [`£${perche}`, `£${poi}`, ...righe.map((una) => comeScritto(letterale(una)))].join('\n'))
  // Where both have written there is something to decide.
  const [primo = ''] = [...digitati.filter((nome) => suoi.has(nome)), ...suoi.keys()]
  campo(primo)?.mostra()
  return false
}

/** A record with what two people have made of it. */
export const uniscili = (base: object, mio: object, suo: object): Valori =>
  Object.fromEntries(
    Object.entries(mio).map(([nome, valore]) => [nome, unisci((base as Valori)[nome], valore, (suo as Valori)[nome])]),
  )
