import { ZEL } from '@/data/ZEL'
import { data, leggiRecord, spunta, testo, valore, type RecordDi } from '@/data/RecordStore'
import { bloccando } from '@/std/attesa'
import { clona, objNotEquals } from '@/std/differenze'
import { soloTesto } from '@/std/markup'
import { idOperatore } from '@/std/operatore'
import { salvaRecord } from '@/std/salvataggio'
import { getServerTime } from '@/std/servizi'
import { uguali } from '@/view/zel-utils/campi/usaOpzioni'
import type { PulsanteFloating } from '@/view/zel-utils/pulsanti/ButtonFloating.vue'
import { leggiImpostazioniPatologie, type EdizioneIcd, type PatologiaIcd } from '@/view/zel-utils/patologie/Icd'
import { NUOVO } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { BagVideata } from '@/view/zel-utils/registrazione/Pagina'
import { pulsantiScrittura } from '@/view/zel-utils/registrazione/pulsanti'
import { leggiAlbero, SERVIZIO } from './Albero'

const campi = { codFamiliare: valore, note: testo, decesso: spunta, dataDecesso: data, noteDecesso: testo }
type RecordFamiliare = RecordDi<typeof campi> & { patologia: PatologiaIcd | null }

export interface BagFamiliare extends BagVideata {
  /** Ids of the entries that were there before. */
  registrate?: readonly (number | null | undefined)[]
}

/** Writes a pathology of a relative; once saved it can only be taken back. */
export class EditFamiliareController extends ControllerVideata<RecordFamiliare, BagFamiliare> {
  edizione?: EdizioneIcd = undefined
  /** What was sent without getting an answer: it may have been saved. */
  private incerta: RecordFamiliare | null = null

  override get bloccato() {
    return !this.scrivibile
  }

  override get pulsanti(): PulsanteFloating[] {
    if (!this.dirty) return []
    return pulsantiScrittura(this, () => this.pagina.chiudi())
  }

  override init() {
    void super.init()
    this.riempi({ ...leggiRecord(campi), patologia: null })
    void this.aParte('impostazioni delle patologie', async () => {
      this.edizione = (await leggiImpostazioniPatologie()).tipoICD
    })
  }

  override suCambio(campo: string) {
    if (campo === 'decesso' && this.record.decesso !== 'T') this.record.dataDecesso = this.record.noteDecesso = null
  }

  conferma() {
    return this.esegui(async () => {
      const { codFamiliare, patologia } = this.record
      const completa = this.errori(!codFamiliare && 'Selezionare un familiare', !patologia && 'Selezionare una patologia')
      if (completa && this.campiValidi() && (await this.salva())) this.pagina.chiudi()
    })
  }

  private async salva() {
    if (this.incerta && !objNotEquals(this.incerta, this.record) && (await bloccando(() => this.arrivata()))) return true
    const inviata = clona(this.record)
    const { patologia, ...campi } = inviata
    const { icd, descrizione } = patologia!
    const { esito } = await salvaRecord(`${SERVIZIO}/new`, {
      ...campi,
      ...{ id: NUOVO, icd, descrizione, compilatore: idOperatore(), codEnte: ZEL.parametriGenerali.codEnte },
      idRicovero: this.ospite!.idRicovero,
      data: await bloccando(getServerTime),
    })
    this.incerta = esito === 'ignoto' ? inviata : null
    return esito === 'riuscito'
  }

  /** A save without an answer may have been done: the same pathology of the same relative, which wasn't there before. */
  private async arrivata() {
    const { codFamiliare, patologia } = this.record
    const righe = await leggiAlbero(this.ospite!.idRicovero!)
    return righe.some(
      ({ progr, text, familiare }) =>
        progr &&
        !this.zelConfig.registrate?.includes(progr) &&
        uguali(familiare?.nodeId, codFamiliare) &&
        soloTesto(text).includes(soloTesto(patologia!.descrizione)),
    )
  }
}
