import { apri } from '@/std/livelli'
import { avviso, Messaggio } from '@/std/messaggi'
import { esisteVideata } from '@/std/schermi'
import type { BagPagina } from './Pagina'

/** What an opener tells a secondary page, and the screen on it: `Bag` is the type of the screen's own entries. */
type PaginaSecondaria<Bag> = Partial<BagPagina> & Pick<BagPagina, 'percorsoVideata' | 'nomeVideata'> & NoInfer<Bag>

/** Every screen opens here, over the present page. False when the user may not see it, or this client has none of that name. */
export function apriConPermesso(classe: 'pageStd.PageStd' | 'pageStdAzioni.PageStdAzioni', pagina: PaginaSecondaria<object>) {
  if (pagina.permesso === 'N') void Messaggio('ATTENZIONE', 'NESSUN_PERMESSO')
  else if (!esisteVideata(pagina.percorsoVideata)) avviso('Videata non gestita')
  else {
    apri(`Generali.${classe}`, pagina)
    return true
  }
  return false
}

/** Opens a resident's registrations on a page over the present one. */
export const apriRegistrazioni = <Bag = object>(pagina: PaginaSecondaria<Bag>) =>
  apriConPermesso('pageStd.PageStd', { tipo: 1, fromAzioni: true, ...pagina })

/** Opens a screen on a page over the present one. What the screen hands back arrives when that page has closed. */
export const apriPagina = <Bag = object, R = void>(pagina: PaginaSecondaria<Bag>) =>
  new Promise<R | undefined>((allaChiusura) => {
    const bag = { tipo: 2 as const, permesso: 'S' as const, ...pagina, allaChiusura }
    if (!apriConPermesso('pageStdAzioni.PageStdAzioni', bag)) allaChiusura(undefined)
  })
