/** Outside the fields whatever is typed is a code: its keys follow each other within this time, in milliseconds. */
const PAUSA = 500
/** In a field a code is told from typing by its pace: nobody types three keys and Enter as fast as this, from key to key. */
const RITMO = 50
const MINIMO = 3
/** What a code may be made of: without its first part it would be another one. */
const DI_CODICE = /^[\w.$/+%:-]$/

type CampoScritto = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement
/** Those of a sign-in are left out: what a device types there, such as the reader of a badge, is no code for a screen. */
const CAMPI = 'input:not([type=password], [autocomplete=username]), select, textarea'

const ascoltatori = new Set<(codice: string) => void>()

/** Calls `letto` with each code that a barcode scanner reads; the returned function ends that. */
export function ascoltaCodici(letto: (codice: string) => void) {
  ascoltatori.add(letto)
  return () => void ascoltatori.delete(letto)
}

/** Whether what was typed outside the fields, within so many milliseconds, is a code once Enter ends it. */
export const leggeCodice = (scritto: string, durata: number) => ascoltatori.size > 0 || durata / scritto.length <= RITMO

let codice = ''
let inizio = 0
let ultimo = 0
/** Gives the field back what it held before the code came. */
let ripristina: (() => void) | null = null

function comeOra(campo: CampoScritto) {
  const { value } = campo
  const selezione = campo instanceof HTMLSelectElement ? null : ([campo.selectionStart, campo.selectionEnd] as const)
  return () => {
    if (campo.value === value) return
    campo.value = value
    for (const tipo of ['input', 'change']) campo.dispatchEvent(new Event(tipo, { bubbles: true }))
    // The text that was selected is so again: the next key replaces it.
    if (selezione && selezione[0] !== null) (campo as HTMLInputElement).setSelectionRange(...selezione)
  }
}

/** What was typed before this field had the cursor is about to be written into it. The beginning of a code goes again with the rest. */
export function scrittoInRitardo(campo: CampoScritto) {
  if (codice) ripristina ??= comeOra(campo)
}

function tasto(evento: KeyboardEvent) {
  const { key, timeStamp, target, repeat } = evento
  const campo = target instanceof Element && target.matches(CAMPI) ? (target as CampoScritto) : null
  if (target instanceof Element && !campo && target.matches('input')) return
  const lento = timeStamp - ultimo > (campo ? 2 * RITMO : PAUSA)
  ultimo = timeStamp
  if (key === 'Enter') {
    const scritto = codice
    const letto = ripristina
      ? scritto.length >= MINIMO && (timeStamp - inizio) / scritto.length <= RITMO
      : scritto !== '' && !lento
    codice = ''
    if (!letto) return
    // The Enter of a code must not press the button that has the focus.
    evento.preventDefault()
    evento.stopPropagation()
    ripristina?.()
    for (const ascolta of ascoltatori) ascolta(scritto)
  } else if (DI_CODICE.test(key) && !repeat) {
    if (lento || !codice) {
      codice = ''
      inizio = timeStamp
      ripristina = null
    }
    if (campo) ripristina ??= comeOra(campo)
    codice += key
  } else if (key !== 'Shift') codice = ''
}

/**
 * A scanner types like a keyboard and ends with Enter, wherever the focus happens to be. Its code is for whoever listens, and
 * never lands in a field: 6 units of insulin must not become 64501.
 */
document.addEventListener('keydown', tasto, true)
