import { leggi } from '@/data/http'
import { dmyIsEqual, FormattaOra } from '@/std/date'
import { clona, comprende } from '@/std/differenze'
import { Invio, proprie, type VoceElencata } from '@/std/Invio'
import { mostraErrore } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { unoAllaVolta } from '@/std/ordine'
import type { Dove } from '@/std/retrodatazione'
import { salvaRecord } from '@/std/salvataggio'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { DATA_E_ORA, DataOra, dataVista } from './DataOra'
import { Letture } from './Letture'

/** What a list says of a new entry. */
export interface BagVoce {
  titolo: string
  /** The service that creates it. */
  indirizzo: string
  /** The field that takes its date and time. */
  campoData?: string
  /** Its own fields, with what they hold at first. */
  campi: object
  /** What it is saved with besides, such as what it belongs to. */
  legami?: object
  /** The body of its save, for a service that wants it in a form of its own; it comes with what is common to all entries. */
  corpo?: (campi: Campi, comuni: object) => object
  /** What speaks against saving it, besides what each field says. */
  manca?: (campi: Campi) => string | false
  /** Its moment, where its own fields tell that or it has none: then nobody is asked for a date and a time. */
  quando?: (campi: Campi) => Date | null
  dove?: Dove
  /** It was done just before: its time begins a minute ago. */
  appenaFatta?: boolean
  /** The first day that it may have. */
  giornoMin?: Date | null
  /** What it follows: an earlier time of that day is remarked on, and saved all the same. */
  dopo?: Date | null
  /** The list that it goes into: what that holds when it is sent was there before. */
  elenco: { righe: readonly { id: number }[] }
  /** Reads the list once a save has got no answer: the entry may be there. */
  rileggi: (data: Date | null) => Promise<readonly VoceElencata[] | null>
  /**
   * The service that annuls an entry by its id: what was saved without an answer and then corrected is written anew. A list that
   * doesn't tell who wrote what has none.
   */
  annulla?: string
  /** Whether an entry of the list says what was sent, for a list that tells it in other words. */
  corrisponde?: (voce: Campi, campi: Campi) => boolean
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each list has fields of its own
type Campi = Record<string, any>
interface Scritta {
  data: Date | null
  record: object
}

/** An entry of a list while it is written: its moment, its fields, its one save. */
export class NuovaVoceController extends ControllerModulo<Campi, BagVoce> {
  readonly letture = new Letture()
  dataOra: DataOra | null = null
  private presenti: readonly { id: number }[] = []
  /** One save may create several entries at once: they are found, and annulled, together. */
  readonly invio = new Invio<Scritta, readonly VoceElencata[], { id?: number }>({
    cerca: async ({ data, record }) => {
      const { presenti: prima } = this
      return this.insieme(record, proprie(await this.zelConfig.rileggi(data), { prima, data }))
    },
    corrisponde: () => true,
    annulla: (voci) => {
      const { annulla } = this.zelConfig
      return annulla ? Promise.all(voci.map(({ id }) => leggi(annulla, { id }))) : undefined
    },
  })

  override async init() {
    this.riempi({ ...this.zelConfig.campi })
    if (this.zelConfig.quando) return
    await this.letture.aParte(DATA_E_ORA, async () => {
      const dataOra = await DataOra.adesso(this.zelConfig.dove ?? 'dettaglio')
      if (this.zelConfig.appenaFatta) dataOra.unMinutoFa()
      this.dataOra = dataOra
    })
  }

  serve(cosa: string) {
    return this.letture.serve(cosa)
  }

  get avvisoOra() {
    const { dataOra, zelConfig } = this
    const { dopo } = zelConfig
    if (!dopo || !dataOra || !dmyIsEqual(dataOra.giorno, dopo)) return undefined
    return dataOra.ora < FormattaOra(dopo) ? `Non prima delle ${FormattaOra(dopo)}` : undefined
  }

  /** What is sent of the fields, for each of the entries that they become. */
  private corpi(record: object) {
    const corpo = this.zelConfig.corpo?.({ ...record }, {}) ?? record
    return [corpo].flat() as Campi[]
  }
  /** Those of the entries found that say together what was sent, as many times as they do. */
  private insieme(record: object, trovate: readonly VoceElencata[]): VoceElencata[][] {
    const { corrisponde = comeInviata } = this.zelConfig
    const corpi = this.corpi(record)
    const voci = corpi.flatMap((corpo) => trovate.find((voce) => corrisponde(voce, corpo)) ?? [])
    if (!voci.length || voci.length < corpi.length) return []
    const altre = trovate.filter((voce) => !voci.includes(voce))
    return [voci, ...this.insieme(record, altre)]
  }

  /** Gives the entry once it is saved, with its id if the server told it; else it stays as written, and the user knows why. */
  readonly salva = unoAllaVolta(async () => {
    try {
      return await this.invia()
    } catch (errore) {
      return void mostraErrore(errore)
    }
  })

  private async invia(): Promise<{ id?: number } | undefined> {
    const { indirizzo, legami, campoData = 'data', corpo, manca, quando } = this.zelConfig
    if (!this.campiCompilati() || !this.campiValidi() || !this.senzaErrori(manca?.({ ...this.record }))) return undefined
    if (!quando && !(await dataVista(this))) return undefined
    if (!this.invio.incerto) this.presenti = this.zelConfig.elenco.righe
    const data = quando ? quando(this.record) : this.dataOra!.valore
    const record = clona(this.record)
    const comuni = { ...legami, compilatore: idOperatore(), [campoData]: data }
    const voce = corpo?.({ ...record }, comuni) ?? { ...record, ...comuni }
    const crea = () => salvaRecord<{ id?: number }>(indirizzo, voce, { messaggi: false })
    const { esito, salvato, ritrovata } = await this.invio.salva({ data, record }, crea)
    return esito === 'riuscito' ? { id: salvato?.id ?? ritrovata?.[0]?.id } : undefined
  }
}

/** A list need not tell every field of its entries under the name that it was sent with, and may tell no number for a nought. */
const comeInviata = (voce: Campi, campi: Campi) =>
  Object.entries(campi).every(([nome, valore]) => !(nome in voce) || comprende(voce[nome] ?? 0, valore))
