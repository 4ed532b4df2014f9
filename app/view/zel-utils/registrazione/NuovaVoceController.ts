import { dmyIsEqual, FormattaOra } from '@/std/date'
import { clona, objNotEquals } from '@/std/differenze'
import { mostraErrore } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { unoAllaVolta } from '@/std/ordine'
import type { Dove } from '@/std/retrodatazione'
import { salvaRecord } from '@/std/salvataggio'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { DATA_E_ORA, DataOra, dataVista } from './DataOra'
import { Letture } from './Letture'

/** What a list of dated entries says of a new one. */
export interface BagVoce {
  titolo: string
  /** The service that creates it. */
  indirizzo: string
  /** The field that takes its date and time. */
  campoData?: string
  /** Its own fields, with what they hold at first. */
  campi: object
  /** What it is saved with besides, such as what it belongs to. */
  legami: object
  /** The body of its save, for a service that wants it in a form of its own; it comes with what is common to all entries. */
  corpo?: (campi: Record<string, unknown>, comuni: object) => object
  /** What speaks against saving it, besides what each field says. */
  manca?: (campi: Record<string, unknown>) => string | false
  dove?: Dove
  /** It was done just before: its time begins a minute ago. */
  appenaFatta?: boolean
  /** The first day that it may have. */
  giornoMin?: Date | null
  /** What it follows: an earlier time of that day is remarked on, and saved all the same. */
  dopo?: Date | null
  /** Finds the entry of this operator and this moment that was not in the list when writing began. */
  ritrova?: (data: Date) => Promise<number | undefined>
}

/** A dated entry while it is written: its date and time, its fields, its one save. */
export class NuovaVoceController extends ControllerModulo<object, BagVoce> {
  readonly letture = new Letture()
  dataOra: DataOra | null = null
  /** What was sent without getting an answer: the entry may exist. */
  incerta: { data: Date; record: object } | null = null

  override async init() {
    this.riempi({ ...this.zelConfig.campi })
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

  /** An entry is never changed: only one that says the same is the one whose answer was lost. */
  private async ritrova(data: Date) {
    const { incerta } = this
    if (incerta?.data.getTime() !== data.getTime() || objNotEquals(incerta.record, this.record)) return undefined
    return this.zelConfig.ritrova?.(data)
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
    const { indirizzo, legami, campoData = 'data', corpo, manca } = this.zelConfig
    if (!this.campiCompilati() || !this.campiValidi() || !this.errori(manca?.({ ...this.record }))) return undefined
    if (!(await dataVista(this))) return undefined
    const { valore: data } = this.dataOra!
    const trovata = await this.ritrova(data)
    if (trovata !== undefined) return { id: trovata }
    const record = clona(this.record)
    const comuni = { ...legami, compilatore: idOperatore(), [campoData]: data }
    const voce = corpo?.({ ...record }, comuni) ?? { ...record, ...comuni }
    const risposta = await salvaRecord<{ id?: number }>(indirizzo, voce, { messaggi: false })
    if (risposta === null) this.incerta = { data, record }
    return risposta ? { id: risposta.data?.id } : undefined
  }
}
