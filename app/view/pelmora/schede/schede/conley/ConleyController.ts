import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { CONLEY, conley, type Conley } from './Conley'

export class ConleyController extends ControllerGenSchedeVal<Conley> {
  tipoTestata = 'Conley'
  store = new RecordStore(conley, '/zel/qim/vz/ws/skval/conley')
  override domande = CONLEY
  override salvaPunteggio = true
}
