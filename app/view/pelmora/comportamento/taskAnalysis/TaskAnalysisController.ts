import { leggi, ZelRootServer } from '@/data/http'
import { alRitorno, apri } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { traduci } from '@/std/traduci'
import type { Voce } from '@/view/store/Elenchi'
import type { PulsanteFloating } from '@/view/zel-utils/componenti/all/ButtonFloating.vue'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { scegli } from '@/view/zel-utils/elenco/scegli'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'

const BASE = '/zel/qim/vz/ws/taskanalysis'

interface Scheda {
  id: number
  /** The model that the card follows. */
  idScheda: number
  descrizione: string
}

/** The task-analysis cards that a resident has, and the models for further ones. */
export class TaskAnalysisController extends ControllerVideata {
  schede = new FonteElenco<Scheda>(`${BASE}/main/listbyricovero`, () => ({ idRicovero: this.ospite?.idRicovero }))

  override get pulsanti(): PulsanteFloating[] {
    const nuova = { id: 'BtnNuovo', icona: 'aggiungi', etichetta: 'Nuova registrazione', parola: 'Nuova' } as const
    return [{ ...nuova, visibile: this.scrivibile && this.ospite !== null, comando: () => void this.openSelectPopup() }]
  }

  override init() {
    void super.init()
    alRitorno(() => void this.aggiornaStore())
    return this.aggiornaStore()
  }

  override cambioOspite() {
    void this.aggiornaStore()
  }

  async aggiornaStore() {
    if (this.ospite) await this.schede.aggiornaStore()
  }

  openSelectPopup() {
    return this.esegui(async () => {
      const { idRicovero } = this.ospite!
      const modelli = (await leggi<Voce[] | null>(`${ZelRootServer}${BASE}/impo/models/cboxbyidricovero`, { idRicovero })) ?? []
      if (!modelli.length) return avviso(traduci('NESSUN_DATO_PRESENTE'))
      const scelto = await scegli(
        'Seleziona scheda',
        modelli.map(({ codice, valore }) => ({ codice: Number(codice), valore: String(valore) })),
      )
      if (scelto) this.openScheda(scelto.codice, scelto.valore)
    })
  }

  openScheda(idScheda: number, descrizione: string) {
    apri('Generali.arch.pageStd.PageStd', {
      nomeVideata: `Scheda TaskAnalysis: ${descrizione}`,
      percorsoVideata: 'VZ.comportamento.taskAnalysis.schedaTask.SchedaTask',
      tipo: 1,
      permesso: this.pagina.permesso,
      anagraficaExtra: this.ospite,
      fromAzioni: true,
      sottoTipoTestata: idScheda,
    })
  }
}
