import { ControllerSchedaAree, schedaAree } from '@/view/zel-utils/schedaAree/ControllerSchedaAree'

const IMPOSTAZIONI = '/zel/qim/vz/ws/fisioterapia/impostaz/sfkt'

export class Scheda_FktController extends ControllerSchedaAree {
  tipoTestata = 'Fkt'
  store = schedaAree('/zel/qim/vz/ws/fisioterapia/sfkt')
  servizi = {
    aree: `${IMPOSTAZIONI}/modelli/listbyidprofilo`,
    domande: `${IMPOSTAZIONI}/domande/listbyidmodello`,
    risposte: `${IMPOSTAZIONI}/risposte/listbyiddomanda`,
  }
}
