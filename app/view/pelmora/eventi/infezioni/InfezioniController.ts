import { RecordStore } from '@/data/RecordStore'
import { adesso } from '@/std/oggi'
import { ControllerEvento } from '@/view/pelmora/eventi/ControllerEvento'
import { griglie, infezione, SERVIZI, type Infezione } from './Infezioni'

export class InfezioniController extends ControllerEvento<Infezione> {
  tipoTestata = 'Infezioni'
  override tipoConsegna = 'Q'
  store = new RecordStore(infezione, SERVIZI)
  griglie = griglie
  override campiChiusura = { giorno: 'dataFine', operatore: 'compilatoreModifica', quando: 'dataModifica' }
  /** A resident who has one infection may catch another. */
  override unicoInCorso = false
  override chiusoIl = () => adesso()

  /** An infection that is over already can still be registered: then its onset alone tells when it may have ended. */
  override get chiusuraMin() {
    return this.registrazione ? super.chiusuraMin : this.record.dataInizio
  }

  /** The server tells which fields are missing. */
  override get obbligatori() {
    return false
  }
}
