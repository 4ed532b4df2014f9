import { RecordStore } from '@/data/RecordStore'
import { adesso } from '@/std/oggi'
import { ControllerEvento } from '@/view/pelmora/eventi/ControllerEvento'
import { griglie, infezione, SERVIZI, type Infezione } from './Infezioni'

export class InfezioniController extends ControllerEvento<Infezione> {
  tipoTestata = 'Infezioni'
  override tipoConsegna = 'Q'
  servizi = SERVIZI
  store = new RecordStore(infezione, SERVIZI)
  griglie = griglie
  override campiChiusura = { giorno: 'dataFine', operatore: 'compilatoreModifica', quando: 'dataModifica' }
  /** Whoever has one infection may catch another. */
  override unicoInCorso = false
  override chiusoIl = () => adesso()

  /** One that is over already can still be registered: only its onset tells then when it may have ended. */
  override get chiusuraMin() {
    return this.registrazione ? super.chiusuraMin : this.record.dataInizio
  }

  /** What is missing, the server tells. */
  override get obbligatori() {
    return false
  }
}
