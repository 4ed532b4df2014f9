import { letterale } from '@/std/markup'
import { comeScritto } from '@/std/traduci'
import type { Contesa } from '@/std/unione'
import { scegli } from '@/view/zel-utils/elenco/scegli'
import type { CampoAttivo } from '@/view/zel-utils/modulo/ControllerModulo'

/** What a value belongs to, and how it is told. */
export type Contesto = Pick<CampoAttivo, 'nome' | 'etichetta' | 'comeTesto'>

/**
 * Two people have changed the same fields: the user sees both values of each, and chooses. Gives the values chosen, or nothing when
 * the user would rather look at the form again.
 */
export async function decidi(contese: readonly Contesa[], campi: Iterable<Contesto>) {
  const scelte: Record<string, unknown> = {}
  for (const { campo, mio, suo } of contese) {
    const mostrato = [...campi].find(({ nome }) => nome === campo)
    const testo = (valore: unknown) => comeScritto(letterale(mostrato?.comeTesto(valore) || 'niente'))
    const titolo = `«${mostrato?.etichetta() ?? campo}» è stato cambiato anche da altri: quale valore tenere?`
    const scelta = await scegli(titolo, [
      { chi: 'Scritto da me', valore: testo(mio), tenuto: mio },
      { chi: 'Già salvato da altri', valore: testo(suo), tenuto: suo },
    ])
    if (!scelta) return undefined
    scelte[campo] = scelta.tenuto
  }
  return scelte
}
