import { leggi, ZelRootServer } from '@/data/http'
import type { TipoBlocco } from '@/std/blocchi'
import { mostraErrore } from '@/std/messaggi'
import { operatore } from '@/std/operatore'
import { eliminaRecord } from '@/std/salvataggio'
import type { BagScheda } from '@/view/zel-utils/componenti/all/ControllerGenSchedeVal'
import type { RigaAnnullabile } from '@/view/zel-utils/componenti/all/ZELGridAnnullabile.vue'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'
import type { BagVoce } from '@/view/zel-utils/registrazione/NuovaVoceController'

/** What was done after an assessment. */
export interface Provvedimento extends RigaAnnullabile {
  tipoBlocco: TipoBlocco
  data: string
  /** One measure a line. */
  descrProvvedimenti: string | null
  note: string | null
  compilatoreNominativo: string
  compilatoreFigProf: string
  deletedData: string | null
}

const SERVIZIO = `${ZelRootServer}/zel/qim/vz/ws/skval/provvedimenti`

/** The measures adopted after the registration shown: written and annulled on their own, never changed. */
export class TabProvvedimentiMainController extends ZELViewController<BagScheda> {
  righe: readonly Provvedimento[] | null = null

  get scheda() {
    return this.zelConfig.controllerScheda
  }
  private get legami() {
    return { idTest: this.scheda.recordTestata?.id, codiceModulo: this.scheda.codiceModulo }
  }

  override init() {
    return this.aggiornaStore()
  }

  async aggiornaStore() {
    try {
      this.righe = (await leggi<Provvedimento[] | null>(`${SERVIZIO}/listbytest`, this.legami)) ?? []
    } catch (errore) {
      mostraErrore(errore)
    }
  }

  get nuovaVoce(): BagVoce {
    const { descr: compilatoreNominativo, figuraProfessionale: compilatoreFigProf } = operatore()!
    return {
      titolo: 'Nuovo provvedimento',
      indirizzo: `${SERVIZIO}/new`,
      dove: 'oggi',
      campi: { provvedimenti: '', note: null },
      legami: { ...this.legami, compilatoreNominativo, compilatoreFigProf },
    }
  }

  aggiunto() {
    this.scheda.nuovoProvvedimento = false
    return this.aggiornaStore()
  }

  async annulla({ id }: Provvedimento) {
    const domanda = { titolo: 'ANNULLA', testo: 'MSG_ANNULLA_RECORD' }
    if (await eliminaRecord(`${SERVIZIO}/delete`, { id }, domanda)) await this.aggiornaStore()
  }
}
