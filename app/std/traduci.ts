import { invia } from '@/data/http'
import { ZEL } from '@/data/ZEL'

let tabella: Map<string, string> | undefined

/** Our own table is plain JSON; one that a facility wrote by hand may hold comments, bare names and single quotes. */
async function leggiTabella(testo: string): Promise<unknown> {
  try {
    return JSON.parse(testo)
  } catch {
    const { default: JSON5 } = await import('json5')
    return JSON5.parse(testo)
  }
}

/** Loads the language table once; without it every text shows its key and the client goes on working. */
export async function caricaLingua(indirizzo: string) {
  const voci = new Map<string, string>()
  ZEL.parametriGenerali.lingua = 'it'
  try {
    const elenco = await leggiTabella(await (await invia(indirizzo)).text())
    for (const voce of Array.isArray(elenco) ? elenco : []) if (voce?.key) voci.set(voce.key, voce.value)
  } catch {
    // Keys are readable enough to keep working with.
  }
  tabella = voci
}

/** The text of a language key, or the key itself when the table has none. */
export function traduci(chiave: string, valori: readonly unknown[] = []): string {
  const testo = tabella?.get(String(chiave).toUpperCase())
  if (!testo) return chiave
  return valori.reduce<string>((t, valore, i) => t.replace(`{${i}}`, () => String(valore)), testo)
}
