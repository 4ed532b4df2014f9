import { leggi, ZelRootServer } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'

interface Impostazioni {
  sceltaPelmora: number | string | null
}

/** Which of the two admission records the profile uses. */
export class SceltaPelmoraController extends ControllerVideata {
  impostazioni = new FonteElenco<Impostazioni>(async () => {
    const dati = await leggi<{ impostazioni?: Impostazioni | null } | null>(`${ZelRootServer}/zel/qim/vz/ws/ce/estesa/pers`, {
      idProfilo: ZEL.parametriGenerali.idProfiloQim ?? 1,
    })
    return dati?.impostazioni ? [dati.impostazioni] : []
  })

  get versione(): 'concisa' | 'estesa' | undefined {
    const [impostazioni] = this.impostazioni.righe
    return impostazioni && ({ 0: 'estesa', 1: 'concisa' } as const)[String(impostazioni.sceltaPelmora)]
  }

  override async init() {
    void super.init()
    await this.impostazioni.aggiornaStore()
  }
}
