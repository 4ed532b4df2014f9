import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/componenti/all/ControllerGenSchedeVal'
import { punteggioMassimo } from '@/view/zel-utils/schede/domande'
import { DRS, drs, type Drs } from './Drs'

export class DrsController extends ControllerGenSchedeVal<Drs> {
  tipoTestata = 'Drs'
  store = new RecordStore(drs, '/zel/qim/vz/ws/skval/drs')
  override domande = DRS
  override conFasce = false
  override punteggioMax = punteggioMassimo(DRS)

  /** Its score is the server's, and only the trend shows it. */
  override get totali(): Totale[] {
    return []
  }
  /** Whoever gives up goes on from the newest one. */
  override get ritorno() {
    return {}
  }
}
