import { leggi } from '@/data/http'
import { mostraErrore } from '@/std/messaggi'
import { eliminaRecord } from '@/std/salvataggio'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'
import type { BagVoce } from '@/view/zel-utils/registrazione/NuovaVoceController'
import type { Griglia, Voce } from './Griglia'

/** What an event says of one of its lists of entries. */
export interface BagGriglia {
  griglia: Griglia
  /** What the addresses of its services begin with. */
  indirizzo: string
  /** The registration that the entries belong to. */
  idTe: number
  aggiungibile: boolean
  annullabile: boolean
  nuovaVoce: BagVoce
}

/** The dated entries of an event: added and annulled, never changed. */
export class GridMonitoraggioController extends ZELViewController<BagGriglia> {
  voci: readonly Voce[] | null = null
  /** What is on screen may lack the latest entries. */
  fallita = false
  /** Id of the selected entry. */
  scelta: number | null = null
  inserimento = false
  private carichi = 0

  override init() {
    return this.aggiornaStore()
  }

  async aggiornaStore() {
    const mio = ++this.carichi
    const { indirizzo, idTe } = this.zelConfig
    try {
      const voci = await leggi<Voce[] | null>(`${indirizzo}/list`, { idTe })
      if (mio !== this.carichi) return
      this.voci = voci ?? []
      this.fallita = false
    } catch (errore) {
      if (mio !== this.carichi) return
      this.fallita = true
      mostraErrore(errore)
    }
  }

  async aggiunta(id: number | undefined) {
    this.inserimento = false
    await this.aggiornaStore()
    this.scelta = id ?? null
  }

  async tapBtnElimina({ id }: Voce) {
    if (await eliminaRecord(`${this.zelConfig.indirizzo}/delete`, { id })) await this.aggiornaStore()
  }
}
