/** A scanner types faster than this, in milliseconds, even on a slow tablet. */
const PAUSA = 500

/**
 * Calls `letto` with each code that a barcode scanner reads; the returned function ends that. A scanner types like a keyboard
 * and ends with Enter. What is typed into a field belongs to the field. The Enter of a code touches nothing on screen, whatever
 * has the focus.
 */
export function ascoltaCodici(letto: (codice: string) => void) {
  let codice = ''
  let ultimo = 0

  function tasto(evento: KeyboardEvent) {
    const { key, timeStamp, target } = evento
    if (target instanceof Element && target.matches('input, select, textarea')) return
    if (timeStamp - ultimo > PAUSA) codice = ''
    ultimo = timeStamp
    if (/^[\w.-]$/.test(key)) codice += key
    if (key !== 'Enter' || !codice) return
    evento.preventDefault()
    evento.stopPropagation()
    letto(codice)
    codice = ''
  }
  document.addEventListener('keydown', tasto, true)
  return () => document.removeEventListener('keydown', tasto, true)
}
