import type { PulsanteFloating } from '@/view/zel-utils/pulsanti/ButtonFloating.vue'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { BagVideata } from '@/view/zel-utils/registrazione/Pagina'
import type { BagGriglia } from './Griglia'

/** One of the lists that follow an event. */
export class GridMonitoraggioController extends ControllerVideata<object, BagVideata & BagGriglia> {
  /** True while an entry is being added. */
  inserimento = false

  override get pulsanti(): PulsanteFloating[] {
    const { aggiungibile: visibile } = this.zelConfig
    const comando = () => void (this.inserimento = true)
    return [{ id: 'BtnNuovo', icona: 'aggiungi', etichetta: 'Aggiungi', visibile, comando }]
  }
}
