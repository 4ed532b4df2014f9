import { computed } from 'vue'
import type { usaCampo } from './usaCampo'

/** The phone's own pickers of dates and times: what they hold is a text, empty while it is incomplete. */
export function usaQuando<V>(
  { valore, scritto, scrivi }: Pick<ReturnType<typeof usaCampo<V>>, 'valore' | 'scritto' | 'scrivi'>,
  /** The text that the control holds for a value. */
  testo: (valore: V) => string,
  /** The text that people read: the control writes it in the language of the device, where 3/5 may be the 5th of March. */
  leggibile: (valore: V) => string,
  leggi: (testo: string) => V,
) {
  return {
    quando: computed(() => ({
      value: scritto.value ?? testo(valore.value),
      'data-testo': (scritto.value === null && leggibile(valore.value)) || undefined,
    })),
    digita(evento: Event) {
      const controllo = evento.target as HTMLInputElement
      const { value, validity } = controllo
      // Leaving the control writes nothing: it may be empty because it cannot show the value, such as 24:00, or because
      // a value that has to stay was deleted, which then shows again.
      if (evento.type === 'blur' && !validity.badInput) {
        if (scritto.value === null) controllo.value = testo(valore.value)
        return
      }
      // On its way to 2024 a typed year passes through 0002 and 0020.
      const incompleto = validity.badInput || /^0\d*-/.test(value)
      scritto.value = incompleto ? value : null
      if (!incompleto) scrivi(leggi(value))
    },
  }
}
