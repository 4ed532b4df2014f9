import { ControllerSezioni } from '@/view/pelmora/anamnesi/ControllerSezioni'
import { storeSezioni, type Sezione } from '@/view/zel-utils/sezioni/sezioni'
import { FEMMINILI, FISIOLOGICA } from './Fisiologica'

/** Answers about smoking that contradict the others. */
const SENZA_SENSO = { T: ['fumaHaSmesso'], F: ['fumaQuanto', 'fumaDaQuando'] }

export class FisiologicaController extends ControllerSezioni {
  tipoTestata = 'AnamnesiFisio'
  override idTabella = 1
  override servizioImpostazioni = '/zel/qim/vz/ws/anamnesi/fisio/impostazioni/get'
  sezioni = FISIOLOGICA
  area = 1
  store = storeSezioni(FISIOLOGICA, '/zel/qim/vz/ws/anamnesi/fisiologica')

  override mostraSezione(sezione: Sezione) {
    return super.mostraSezione(sezione) && !(this.ospite?.sesso === 'M' && FEMMINILI.has(sezione.gruppo ?? ''))
  }

  override suCambio(campo: string) {
    if (campo !== 'fuma') return
    for (const altro of SENZA_SENSO[this.record.fuma as 'T' | 'F'] ?? []) this.record[altro] = null
  }
}
