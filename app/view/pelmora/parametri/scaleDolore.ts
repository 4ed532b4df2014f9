import { apri } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { esisteVideata } from '@/std/schermi'
import type { BagPagina, Pagina } from '@/view/zel-utils/registrazione/Pagina'

/** A scale on which pain is measured. */
interface ScalaDolore {
  titolo: string
  /** Tells in the visit that the scale was used. */
  campo: string
  pagina: Partial<BagPagina> & Pick<BagPagina, 'percorsoVideata'>
}

const scala = (titolo: string, sottoTipoTestata: number): ScalaDolore => ({
  titolo,
  campo: titolo.toLowerCase(),
  pagina: { percorsoVideata: 'VZ.schede.schede.nrsvrsvas.NrsVrsVas', sottoTipoTestata, idModuloPrg: 49, pnlOspite: true },
})

export const SCALE_DOLORE: readonly ScalaDolore[] = [
  scala('VAS', 36),
  scala('NRS', 37),
  scala('VRS', 38),
  {
    titolo: 'Painad',
    campo: 'painad',
    pagina: { percorsoVideata: 'VZ.schede.schedeModulari.domande.Domande', codVideata: 35, idVoceAgenda: 10 },
  },
]

/** Opens a resident's registrations on a scale over the present page. */
export function apriScala({ titolo, pagina }: ScalaDolore, { permesso, anagraficaCorrente }: Pagina) {
  if (!esisteVideata(pagina.percorsoVideata)) return avviso('Videata non gestita')
  const bag: BagPagina = {
    tipo: 1,
    nomeVideata: titolo,
    permesso,
    anagraficaExtra: anagraficaCorrente ?? undefined,
    fromAzioni: true,
    ...pagina,
  }
  apri('Generali.arch.pageStd.PageStd', bag)
}
