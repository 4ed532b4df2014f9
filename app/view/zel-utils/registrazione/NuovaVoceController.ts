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
  /** What it follows: an earlier time of that day is marked, and saved all the same. */
  dopo?: Date | null
  /** Nothing is sent while a required field is empty. */
  controllata?: boolean
}

/** A dated entry while it is written: its date and time, its fields, its one save. */
export class NuovaVoceController extends ControllerModulo<object, BagVoce> {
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

  get oraMin() {
    const { dopo } = this.zelConfig
    return dopo && this.dataOra && dmyIsEqual(this.dataOra.giorno, dopo) ? FormattaOra(dopo) : undefined
  }

  /** The server's reply, or false when the entry was not saved: then it stays as written, and the user knows why. */
  async salva() {
    if (this.inSalvataggio) return false
    this.inSalvataggio = true
    try {
      const { controllata, indirizzo, legami } = this.zelConfig
      if (controllata && !this.campiCompilati()) return false
      const { valore: data } = this.dataOra ?? (await this.iniziaDataOra())
      const voce = { ...this.record, ...legami, compilatore: idOperatore(), data }
      return await salvaRecord<{ id?: number }>(indirizzo, voce, { messaggi: false })
    } catch (errore) {
      mostraErrore(errore)
      return false
    } finally {
      this.inSalvataggio = false
    }
  }
}
