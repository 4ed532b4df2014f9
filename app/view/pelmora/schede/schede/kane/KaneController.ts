import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { KANE, kane, type Kane } from './Kane'

export class KaneController extends ControllerGenSchedeVal<Kane> {
  tipoTestata = 'Kane'
  store = new RecordStore(kane, '/zel/qim/vz/ws/skval/kane')
  override domande = KANE
  override conFasce = false
  override salvaPunteggio = true
}
