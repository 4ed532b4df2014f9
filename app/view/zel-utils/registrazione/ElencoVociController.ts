import { leggiData } from '@/data/date'
import { leggi, type Parametri } from '@/data/http'
import type { TipoBlocco } from '@/std/blocchi'
import { mostraErrore } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { eliminaRecord } from '@/std/salvataggio'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'
import type { BagVoce } from './NuovaVoceController'

/** A dated entry that follows a registration. */
export interface Voce {
  id: number
  data: string
  compilatore: number
  compilatoreNominativo: string
  compilatoreFigProf: string
  deletedData: string | null
  tipoBlocco: TipoBlocco
  [campo: string]: unknown
}

/** What a screen says of a list of such entries. */
export interface BagVoci {
  /** What the addresses of its services begin with. */
  indirizzo: string
  /** The service that reads it, where that is not "list". */
  lista?: string
  /** What its entries belong to. */
  di: Parametri
  nuovaVoce: Omit<BagVoce, 'indirizzo'>
  /** What the list says while it is empty. */
  vuota?: string
  /** Title of the question before an entry is annulled. */
  titoloAnnulla?: string
}

/** Dated entries: added and annulled, never changed. */
export class ElencoVociController extends ZELViewController<BagVoci> {
  voci: readonly Voce[] | null = null
  /** What is on screen may lack the latest entries. */
  fallita = false
  /** Id of the selected entry. */
  scelta: number | null = null
  private carichi = 0

  get nuovaVoce(): BagVoce {
    const { indirizzo, nuovaVoce } = this.zelConfig
    return { ...nuovaVoce, indirizzo: `${indirizzo}/new`, ritrova: (data) => this.ritrova(data) }
  }

  override init() {
    return this.aggiornaStore()
  }

  private async leggiVoci() {
    const { indirizzo, lista = 'list', di } = this.zelConfig
    return (await leggi<Voce[] | null>(`${indirizzo}/${lista}`, di)) ?? []
  }

  private async ritrova(data: Date) {
    const prima = new Set(this.voci?.map(({ id }) => id))
    const sua = ({ id, compilatore, data: quando }: Voce) =>
      !prima.has(id) && compilatore === idOperatore() && leggiData(quando)?.getTime() === data.getTime()
    return (await this.leggiVoci()).find(sua)?.id
  }

  async aggiornaStore() {
    const mio = ++this.carichi
    try {
      const voci = await this.leggiVoci()
      if (mio !== this.carichi) return
      this.voci = voci
      this.fallita = false
    } catch (errore) {
      if (mio !== this.carichi) return
      this.fallita = true
      mostraErrore(errore)
    }
  }

  async aggiunta(id: number | undefined) {
    await this.aggiornaStore()
    this.scelta = id ?? null
  }

  async annulla({ id }: Voce) {
    const { indirizzo, titoloAnnulla: titolo } = this.zelConfig
    if (await eliminaRecord(`${indirizzo}/delete`, { id }, { titolo })) await this.aggiornaStore()
  }
}
