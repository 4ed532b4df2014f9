import { ControllerSchedaAree, schedaAree } from '@/view/zel-utils/schedaAree/ControllerSchedaAree'

const BASE = '/zel/qim/vz/ws/skgordon'

export class GordonController extends ControllerSchedaAree {
  tipoTestata = 'VzGordonTe'
  store = schedaAree(BASE)
  servizi = {
    aree: `${BASE}/imp/modelli/listByIdProfilo`,
    domande: `${BASE}/imp/domande/listByIdModello`,
    risposte: `${BASE}/imp/risposte/listByIdDomanda`,
  }
}
