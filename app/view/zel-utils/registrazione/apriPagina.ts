import { apri } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { esisteVideata } from '@/std/schermi'
import type { BagPagina } from './Pagina'

/** What an opener tells a secondary page; the rest is between the opener and the hosted screen, which shares it. */
export type PaginaSecondaria = Partial<BagPagina> & Pick<BagPagina, 'percorsoVideata' | 'nomeVideata'>

/** Opens a resident's registrations on a page over the present one. */
export function apriRegistrazioni(pagina: PaginaSecondaria) {
  if (esisteVideata(pagina.percorsoVideata)) apri('Generali.pageStd.PageStd', { tipo: 1, fromAzioni: true, ...pagina })
  else avviso('Videata non gestita')
}

/** Opens a screen on a page over the present one. What the screen hands back arrives when that page has closed. */
export function apriPagina<R = void>(pagina: PaginaSecondaria): Promise<R | undefined> {
  if (!esisteVideata(pagina.percorsoVideata)) {
    avviso('Videata non gestita')
    return Promise.resolve(undefined)
  }
  return new Promise((allaChiusura) =>
    apri('Generali.pageStdAzioni.PageStdAzioni', { tipo: 2, permesso: 'S', ...pagina, allaChiusura }),
  )
}
