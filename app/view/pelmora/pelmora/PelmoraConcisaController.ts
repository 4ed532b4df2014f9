import { storeSezioni } from '@/view/zel-utils/sezioni/sezioni'
import { ControllerIngresso } from './ControllerIngresso'
import { PELMORA_CONCISA } from './PelmoraConcisa'

export class PelmoraConcisaController extends ControllerIngresso {
  tipoTestata = 'PelmoraEntrata'
  sezioni = PELMORA_CONCISA
  store = storeSezioni(PELMORA_CONCISA, '/zel/qim/vz/ws/ce/pelmora')
}
