import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { punteggioMassimo } from '@/view/zel-utils/schede/domande'
import { DRS, drs, type Drs } from './Drs'

export class DrsController extends ControllerGenSchedeVal<Drs> {
  tipoTestata = 'Drs'
  store = new RecordStore(drs, '/zel/qim/vz/ws/skval/drs')
  override domande = DRS
  /** There is no total on screen: the server works out the score, and only the trend shows it. */
  override conTotale = false
  override punteggioMax = punteggioMassimo(DRS)
  override tornaAllUltima = true
}
