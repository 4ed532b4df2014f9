import { RecordStore } from '@/data/RecordStore'
import { ControllerDiagnosi, DEL_SERVER, diagnosi } from './ControllerDiagnosi'

export class DiagnosiIngressoController extends ControllerDiagnosi {
  tipoTestata = 'Diagnosi'
  store = new RecordStore(diagnosi, '/zel/qim/vz/ws/diagnosi/ingresso', { get: 'getWithDesc' })
  protected nomi = { righe: 'diagnosiDet', registrazione: 'idDiagnosiIn' }
  protected esclusi = DEL_SERVER
}
