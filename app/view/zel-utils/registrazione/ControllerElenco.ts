import type { Parametri } from '@/data/http'
import { bloccando } from '@/std/attesa'
import { diversi } from '@/std/differenze'
import { Messaggio } from '@/std/messaggi'
import { eliminaRecord, type DaEliminare } from '@/std/salvataggio'
import type { PulsanteFloating } from '@/view/zel-utils/pulsanti/ButtonFloating.vue'
import type { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerVideata } from './ControllerVideata'

/** A list of a resident's: read as the page opens, and again for another resident. */
export abstract class ControllerElenco<R extends object> extends ControllerVideata {
  abstract readonly elenco: FonteElenco<R>
  /** Begins another entry, where the screen has any to write. */
  nuovo?(): unknown

  override get pulsanti(): PulsanteFloating[] {
    const nuovo = { id: 'BtnNuovo', icona: 'aggiungi', etichetta: 'Nuova registrazione', parola: 'Nuova' } as const
    const visibile = 'nuovo' in this && this.scrivibile && this.ospite !== null
    return [{ ...nuovo, visibile, comando: () => void this.nuovo?.() }]
  }

  override async init() {
    void super.init()
    await this.aggiornaStore()
  }

  override cambioOspite() {
    void this.aggiornaStore()
  }

  async aggiornaStore() {
    if (this.ospite) await this.elenco.aggiornaStore()
  }

  /** Annuls what a service knows by these parameters. Refused or without an answer, the list tells how things are. */
  protected annullaVoce(indirizzo: string, parametri: Parametri, cosa: DaEliminare) {
    return this.esegui(async () => {
      await eliminaRecord(
        indirizzo,
        parametri,
        { ospite: this.ospite, ...cosa },
        { titolo: 'ATTENZIONE', ancora: () => this.comeVisto() },
      )
      void this.aggiornaStore()
    })
  }

  /** Reads the list again. Unless it is as the user has seen it, it is looked at first, and the command given again. */
  protected async comeVisto() {
    const { righe } = this.elenco
    await bloccando(() => this.aggiornaStore())
    if (this.elenco.stato !== 'pronta') return false
    if (!diversi(righe, this.elenco.righe)) return true
    await Messaggio('ATTENZIONE', "Nel frattempo altri hanno cambiato l'elenco: controllare e ripetere il comando.")
    return false
  }
}
