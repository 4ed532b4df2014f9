import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'

/** A scale on which pain is measured. */
export interface ScalaDolore {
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
