import { leggiData } from '@/data/date'
import { leggi, type Parametri } from '@/data/http'
import type { TipoBlocco } from '@/std/blocchi'
import { idOperatore } from '@/std/operatore'
import { eliminaRecord } from '@/std/salvataggio'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import type { BagVoce, VoceScritta } from './NuovaVoceController'

interface VoceDatata extends VoceScritta {
  data: string
  compilatore: number
}
/** A dated entry that follows a registration. */
export interface Voce extends VoceDatata {
  compilatoreNominativo: string
  compilatoreFigProf: string
  deletedData: string | null
  tipoBlocco: TipoBlocco
  [campo: string]: unknown
}

/** The entries of this operator and this moment that were not there before: one may be that whose save got no answer. */
export function nuoveDelMomento<V extends VoceDatata>(data: Date, prima: readonly { id: number }[], adesso: readonly V[] | null) {
  const note = new Set(prima.map(({ id }) => id))
  return (adesso ?? []).filter(
    ({ id, compilatore, data: quando, deletedData }) =>
      !note.has(id) && !deletedData && compilatore === idOperatore() && leggiData(quando)?.getTime() === data.getTime(),
  )
}

/** What a screen says of a list of such entries. */
export interface BagVoci {
  /** What the addresses of its services begin with. */
  indirizzo: string
  /** The service that reads it, where that is not "list". */
  lista?: string
  /** What its entries belong to. */
  di: Parametri
  nuovaVoce: Omit<BagVoce, 'indirizzo' | 'cerca' | 'annulla'>
  /** What the list says while it is empty. */
  vuota?: string
  /** A locked entry is not annulled either. */
  soloSbloccate?: boolean
  /** Title of the question before an entry is annulled. */
  titoloAnnulla?: string
}

/** Dated entries: added and annulled, never changed. */
export class ElencoVociController extends ZELViewController<BagVoci> {
  readonly voci = new FonteElenco<Voce>(
    () => this.leggiVoci(),
    () => this.zelConfig.di,
  )
  /** Id of the selected entry. */
  scelta: number | null = null

  get nuovaVoce(): BagVoce {
    const { indirizzo, nuovaVoce } = this.zelConfig
    return {
      ...nuovaVoce,
      indirizzo: `${indirizzo}/new`,
      annulla: `${indirizzo}/delete`,
      cerca: async (data) => nuoveDelMomento(data, this.voci.righe, await this.leggiVoci()),
    }
  }

  private leggiVoci() {
    const { indirizzo, lista = 'list', di } = this.zelConfig
    return leggi<Voce[] | null>(`${indirizzo}/${lista}`, di)
  }

  override async init() {
    await this.voci.aggiornaStore()
  }

  async aggiunta(id: number | undefined) {
    this.scelta = id ?? null
    await this.voci.aggiornaStore()
  }

  async annulla({ id }: Voce) {
    const { indirizzo, titoloAnnulla: titolo } = this.zelConfig
    // Without an answer the list tells whether it has been done.
    if ((await eliminaRecord(`${indirizzo}/delete`, { id }, { titolo })) !== 'rinunciato') await this.voci.aggiornaStore()
  }
}
