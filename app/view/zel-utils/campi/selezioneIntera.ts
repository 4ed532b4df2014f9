import { nextTick } from 'vue'

/**
 * For a field whose content is written anew rather than added to: whoever enters it, or comes back to it with a tap after
 * writing, has all of it selected, and the next key replaces it. One more tap sets the cursor.
 */
export function selezioneIntera() {
  let daScegliere = false
  /** Nothing was typed since the user came. */
  let intatto = false
  const seleziona = (evento: Event) => (evento.target as HTMLInputElement).select()
  return {
    onFocus(evento: Event) {
      daScegliere = intatto = true
      seleziona(evento)
      // The field that was left may give this one its value, as the first day of a period does.
      void nextTick(() => intatto && evento.target === document.activeElement && seleziona(evento))
    },
    /** The tap that enters sets the cursor after the focus has come: most browsers before its click, Safari after it. */
    onMouseup: (evento: Event) => void (daScegliere && evento.preventDefault()),
    onClick(evento: Event) {
      if (daScegliere) seleziona(evento)
      daScegliere = false
    },
    onInput() {
      daScegliere = true
      intatto = false
    },
  }
}
