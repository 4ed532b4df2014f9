/**
 * For a field whose content is written anew rather than added to: whoever enters it has all of it selected, and the first key
 * replaces it. The next tap sets the cursor. Bind what this gives to the control.
 */
export function selezioneIntera() {
  let entrato = false
  const seleziona = (evento: Event) => (evento.target as HTMLInputElement).select()
  return {
    onFocus(evento: Event) {
      entrato = true
      seleziona(evento)
    },
    /** The tap that enters sets the cursor after the focus has come. */
    onClick(evento: Event) {
      if (entrato) seleziona(evento)
      entrato = false
    },
    onInput: () => void (entrato = false),
  }
}
