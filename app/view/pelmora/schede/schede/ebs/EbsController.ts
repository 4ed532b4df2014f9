import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { EBS, ebs, type Ebs } from './Ebs'

export class EbsController extends ControllerGenSchedeVal<Ebs> {
  tipoTestata = 'Ebs'
  store = new RecordStore(ebs, '/zel/qim/vz/ws/skval/ebs')
  override domande = EBS
  override titoloPunteggio = 'PUNTEGGIO:'
  override punteggioMax = 18
  override parametriSalva = {}
  override tornaAllUltima = true

  /** Where the server has not told it, as after a save that is not read again yet, it is the sum of the answers. */
  override get punteggio() {
    return this.punteggioServer ?? super.punteggio
  }
}
