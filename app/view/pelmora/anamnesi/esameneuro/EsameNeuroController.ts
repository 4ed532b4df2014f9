import { ControllerSezioni } from '@/view/pelmora/anamnesi/ControllerSezioni'
import { storeSezioni } from '@/view/zel-utils/sezioni/sezioni'
import { ESAME_NEURO } from './EsameNeuro'

const BASE = '/zel/qim/vz/ws/anamnesi/esameneurologico'

export class EsameNeuroController extends ControllerSezioni {
  tipoTestata = 'EsameNeurologico'
  override idTabella = 3
  override servizioImpostazioni = `${BASE}/impostazioni/get`
  sezioni = ESAME_NEURO
  area = 8
  store = storeSezioni(ESAME_NEURO, BASE)
}
