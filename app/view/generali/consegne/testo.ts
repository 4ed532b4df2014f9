import { letterale } from '@/std/markup'
import { traduci } from '@/std/traduci'

/** The text of a visit is a table that nobody types in; all others are typed. */
export const conTabella = (tipoConsegna: string | null | undefined) => tipoConsegna === 'V'

/** What stands above the text of a handover that takes another's place. */
export const intestazione = (sostituita: string) =>
  `<span style="color:red"><b>${letterale(`${traduci('VZ_ANNULLAMENTO_CONSEGNA')} ${sostituita}`)}</b></span>`

/** The headings that a text begins with, one a line; nothing else of a typed one is markup. */
const INTESTAZIONI = /^(?:<span[^>]*><b>[^<]*<\/b><\/span>(?:\n|(?:<br>)+))+/

export function dividi(nota: string | null | undefined) {
  const intestazioni = nota?.match(INTESTAZIONI)?.[0] ?? ''
  return { intestazioni, testo: (nota ?? '').slice(intestazioni.length) }
}

/** A text that began as `prima` and was typed in, now that it would begin as `ora`: only what differs between them changes. */
export function ricomponi(testo: string, prima: string, ora: string) {
  let inizio = 0
  while (inizio < Math.min(prima.length, ora.length) && prima[inizio] === ora[inizio]) inizio++
  let fine = 0
  while (fine < Math.min(prima.length, ora.length) - inizio && prima.at(-1 - fine) === ora.at(-1 - fine)) fine++
  const [tolto, messo] = [prima, ora].map((t) => t.slice(inizio, t.length - fine)) as [string, string]
  if (tolto && testo.includes(tolto)) return testo.replace(tolto, () => messo)
  const posto = testo.startsWith(ora.slice(0, inizio)) ? inizio : testo.length
  return testo.slice(0, posto) + messo + testo.slice(posto)
}
