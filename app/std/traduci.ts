import { shallowRef } from 'vue'
import { richiedi } from '@/data/rete'
import { ZEL } from '@/data/ZEL'

/** The texts that the sign-in shows: they come with the client, so that it waits for no table. */
declare const TESTI_ACCESSO: Record<string, string>

// Computed at once, because the login may replace the page's address before the table is read.
const FILE = new URL('resources/lingue/it.json', document.baseURI).href

/** The texts in use. What is on screen changes with them: a facility's own table may word the sign-in differently. */
const testi = shallowRef(new Map(Object.entries(TESTI_ACCESSO)))

/** Our own table is plain JSON; one that a facility wrote by hand may hold comments, bare names and single quotes. */
async function leggiTabella(testo: string): Promise<Iterable<{ key?: string; value: string } | null>> {
  try {
    return JSON.parse(testo)
  } catch {
    const { default: JSON5 } = await import('json5')
    return JSON5.parse(testo)
  }
}

async function leggiLingua() {
  const voci = new Map(testi.value)
  // A file of the client's own may be kept, as long as the server says that it still holds.
  const risposta = await richiedi(FILE, { cache: 'no-cache' })
  // What else a server answers, such as why it has no table now, is no list: that is an error, and the table is asked for again.
  for (const voce of await leggiTabella(await risposta.text())) if (voce?.key) voci.set(voce.key, voce.value)
  testi.value = voci
}

let lettura: Promise<void> | undefined

/** Loads the language table once; without it texts show their keys, which are readable enough to keep working with. */
export function caricaLingua() {
  ZEL.parametriGenerali.lingua = 'it'
  return (lettura ??= leggiLingua().catch(() => {
    // Whoever needs the table next reads it again.
    lettura = undefined
  }))
}

/** Ends a text that is no key: a blank without width, which no key has. */
const COME_SCRITTO = '\u200B'

/** The text of a language key, or the key itself when the table has none; nothing has no text. */
export function traduci(chiave: string | null | undefined, valori: readonly unknown[] = []): string {
  if (chiave == null) return ''
  if (String(chiave).endsWith(COME_SCRITTO)) return chiave.slice(0, -1)
  const testo = testi.value.get(String(chiave).toUpperCase())
  if (!testo) return chiave
  return valori.reduce<string>((t, valore, i) => t.replace(`{${i}}`, () => String(valore)), testo)
}

/**
 * A text that a facility has worded itself, for a component that would take it for a key: its "Catetere" may be another than
 * that of the table.
 */
export const comeScritto = (testo: string | null | undefined) => `${testo ?? ''}${COME_SCRITTO}`
