import { computed } from 'vue'
import { adesso } from '@/std/oggi'
import type { usaCampo } from './usaCampo'

/** Whoever writes the year with two digits means the one that is no more than this many years ahead. */
const AVANTI = 20

/** The date with its century, for a year such as 26; a single digit is the beginning of one. */
function conSecolo(testo: string, avanti: number) {
  const anno = Number(/^00(?=[1-9])(\d\d)-/.exec(testo)?.[1])
  if (!anno) return testo
  const limite = adesso().getFullYear() + avanti
  return `${limite - ((limite - anno) % 100)}${testo.slice(4)}`
}

/** The phone's own pickers of dates and times: what they hold is a text, empty while it is incomplete. */
export function usaQuando<V>(
  { valore, scritto, scrivi }: Pick<ReturnType<typeof usaCampo<V>>, 'valore' | 'scritto' | 'scrivi'>,
  /** The text that the control holds for a value. */
  testo: (valore: V) => string,
  /** The text that people read: the control writes it in the language of the device, where 3/5 may be the 5th of March. */
  leggibile: (valore: V) => string,
  leggi: (testo: string) => V,
  /** It tells of days gone by: no year lies ahead. */
  passato = () => false,
) {
  /** What it held when the user came to it. */
  let trovato: { valore: V } | undefined
  return {
    quando: computed(() => ({
      onFocus: () => void (trovato = { valore: valore.value }),
      value: scritto.value ?? testo(valore.value),
      'data-testo': (scritto.value === null && leggibile(valore.value)) || undefined,
    })),
    digita(evento: Event) {
      const controllo = evento.target as HTMLInputElement
      const { validity } = controllo
      const value = evento.type === 'blur' ? conSecolo(controllo.value, passato() ? 0 : AVANTI) : controllo.value
      // Leaving the control writes nothing: it may be empty because it cannot show the value, such as 24:00, or because
      // a value that has to stay was deleted, which then shows again.
      if (evento.type === 'blur' && !validity.badInput && value === controllo.value) {
        if (scritto.value === null) controllo.value = testo(valore.value)
        return
      }
      // On its way to 2024 a typed year passes through 0002 and 0020; nobody tells of one before 1800.
      const incompleto = validity.badInput || /^(0|1[0-7])\d*-/.test(value)
      scritto.value = incompleto ? value : null
      if (!incompleto) scrivi(leggi(value))
      // With the day typed first, the date had another month and year for a moment: nobody meant that one.
      else if (trovato && trovato.valore !== valore.value) scrivi(trovato.valore)
    },
  }
}
