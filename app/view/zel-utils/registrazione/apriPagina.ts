import { apri } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { esisteVideata } from '@/std/schermi'
import type { BagPagina } from './Pagina'

/** What an opener tells a secondary page, and the screen on it: `Bag` is the type of the screen's own entries. */
type PaginaSecondaria<Bag> = Partial<BagPagina> & Pick<BagPagina, 'percorsoVideata' | 'nomeVideata'> & NoInfer<Bag>

/** Opens a resident's registrations on a page over the present one. */
export function apriRegistrazioni<Bag = object>(pagina: PaginaSecondaria<Bag>) {
  if (esisteVideata(pagina.percorsoVideata)) apri('Generali.pageStd.PageStd', { tipo: 1, fromAzioni: true, ...pagina })
  else avviso('Videata non gestita')
}

/** Opens a screen on a page over the present one. What the screen hands back arrives when that page has closed. */
export function apriPagina<Bag = object, R = void>(pagina: PaginaSecondaria<Bag>): Promise<R | undefined> {
  if (!esisteVideata(pagina.percorsoVideata)) {
    avviso('Videata non gestita')
    return Promise.resolve(undefined)
  }
  return new Promise((allaChiusura) =>
    apri('Generali.pageStdAzioni.PageStdAzioni', { tipo: 2, permesso: 'S', ...pagina, allaChiusura }),
  )
}
