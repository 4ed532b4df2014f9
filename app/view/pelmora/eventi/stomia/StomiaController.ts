import { data, RecordStore } from '@/data/RecordStore'
import { ControllerEvento } from '@/view/pelmora/eventi/ControllerEvento'
import type { Registrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { griglie, SERVIZI, stomia, type Stomia } from './Stomia'

export class StomiaController extends ControllerEvento<Stomia> {
  tipoTestata = 'Stomia'
  override tipoConsegna = 'Y'
  store = new RecordStore(stomia, SERVIZI)
  griglie = griglie
  override campiChiusura = { giorno: 'dataFine', operatore: 'compilatoreMod', quando: 'dataMod' }
  /** A resident may have more than one. */
  override unicoInCorso = false
  override nominaMancanti = true

  /** Some registrations tell the removal under the name that it has for catheters. */
  override daRecord(riga: Registrazione) {
    const record = super.daRecord(riga)
    record.dataFine = data(riga.dataRimozione) ?? record.dataFine
    return record
  }
}
