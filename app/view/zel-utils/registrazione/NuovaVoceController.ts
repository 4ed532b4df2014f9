import { dmyIsEqual, FormattaOra } from '@/std/date'
import { mostraErrore } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import type { Dove } from '@/std/retrodatazione'
import { salvaRecord } from '@/std/salvataggio'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'
import { DataOra } from './DataOra'

/** What a list of dated entries says of a new one. */
export interface BagVoce {
  titolo: string
  /** The service that creates it. */
  indirizzo: string
  /** Its own fields, with what they hold at first. */
  campi: object
  /** What it is saved with besides, such as what it belongs to. */
  legami: object
  dove?: Dove
  /** The first day that it may have. */
  giornoMin?: Date | null
  /** What it follows: an earlier time of that day is remarked on, and saved all the same. */
  dopo?: Date | null
  /** Nothing is sent while a required field is empty. */
  controllata?: boolean
}

/** A dated entry while it is written: its date and time, its fields, its one save. */
export class NuovaVoceController extends ControllerModulo<object, BagVoce> {
  override obbligatori = this.zelConfig.controllata ?? false
  dataOra: DataOra | null = null
  inSalvataggio = false

  override async init() {
    this.riempi({ ...this.zelConfig.campi })
    try {
      await this.iniziaDataOra()
    } catch (errore) {
      mostraErrore(errore)
    }
  }

  private async iniziaDataOra() {
    const dataOra = await DataOra.adesso(this.zelConfig.dove ?? 'dettaglio')
    return (this.dataOra ??= dataOra)
  }

  get avvisoOra() {
    const { dataOra, zelConfig } = this
    const { dopo } = zelConfig
    if (!dopo || !dataOra || !dmyIsEqual(dataOra.giorno, dopo)) return undefined
    return dataOra.ora < FormattaOra(dopo) ? `Non prima delle ${FormattaOra(dopo)}` : undefined
  }

  /** The server's reply, or false when the entry was not saved: then it stays as written, and the user knows why. */
  async salva() {
    if (this.inSalvataggio) return false
    this.inSalvataggio = true
    try {
      const { indirizzo, legami } = this.zelConfig
      if ((this.obbligatori && !this.campiCompilati()) || !this.campiValidi()) return false
      const dataOra = this.dataOra ?? (await this.iniziaDataOra())
      if (await dataOra.correggiFuturo()) return false
      const voce = { ...this.record, ...legami, compilatore: idOperatore(), data: dataOra.valore }
      return await salvaRecord<{ id?: number }>(indirizzo, voce, { messaggi: false })
    } catch (errore) {
      mostraErrore(errore)
      return false
    } finally {
      this.inSalvataggio = false
    }
  }
}
