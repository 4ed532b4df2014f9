import { inRighe, type Righe } from '@/data/http'
import { ControllerSchedaAree, schedaAree, type ModelloSalvato } from '@/view/zel-utils/schedaAree/ControllerSchedaAree'
import type { Registrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { conta, inAree, inDettagli, type Dettaglio } from './dettagli'

const IMPOSTAZIONI = '/zel/qim/vz/ws/taskanalysis/impo'

const dettagli = (riga: Registrazione | null) => inRighe(riga?.dettagli as Righe<Dettaglio>)

/** A card of the model that the list has opened. */
export class SchedaTaskController extends ControllerSchedaAree {
  tipoTestata = 'TaskAnalysisTe'
  store = schedaAree('/zel/qim/vz/ws/taskanalysis/scheda')
  servizi = {
    aree: `${IMPOSTAZIONI}/aree/listbyidmodello`,
    domande: `${IMPOSTAZIONI}/domande/listbyidarea`,
    area: 'idArea',
    risposte: `${IMPOSTAZIONI}/risposte/listbyiddomanda`,
  }
  override notaObbligatoria = false

  /** The answers of the registration as it was saved. */
  get riepilogo() {
    return conta(dettagli(this.registrazione))
  }
  override parametriAree() {
    return { idModello: this.sottoTipoTestata }
  }
  /** What is sent doesn't say to which area its answers belong. */
  override salvati(riga: Registrazione) {
    const areaDi = (idDomanda: number) => this.configurate?.find(({ domande }) => domande.some(({ id }) => id === idDomanda))?.id
    return inAree(dettagli(riga).map((dettaglio) => ({ ...dettaglio, idArea: dettaglio.idArea ?? areaDi(dettaglio.idDomanda) })))
  }
  override daSalvare(modelli: ModelloSalvato[]) {
    return { idScheda: this.sottoTipoTestata, dettagli: inDettagli(modelli) }
  }
}
