/** A scanner types faster than this, in milliseconds, even on a slow tablet. */
const PAUSA = 500

/**
 * Hands on what a barcode scanner reads, which types it like a keyboard and ends it with Enter; the answer ends it. What is
 * typed into a field is the field's. The Enter of a code touches nothing on screen, whatever has the focus.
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
