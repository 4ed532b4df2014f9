import { oggi } from '@/std/oggi'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import type { Filtro } from '@/view/zel-utils/registrazione/Testata'

/** The screen or list that is narrowed; it reads the filter when it loads. */
export interface Ospitante {
  /** The filter in use, or none. */
  readonly testata: { filtro: Filtro | null }
  aggiornaStore(): unknown
  /** Which of the common filters make sense for it; all of them when it does not say. */
  readonly filtriBase?: readonly ('dal' | 'al' | 'me')[]
  /** What the panel holds at first, and again once it is cleared; nothing when it does not say. */
  filtriIniziali?(): Filtro
}

/** Narrows what a screen shows. What is chosen stays as long as the screen, in use or not. */
export class RicercaAvanzataController extends ControllerModulo<Filtro, { ospitante: Ospitante }> {
  override record: Filtro = this.zelConfig.ospitante.filtriIniziali?.() ?? { dal: null, al: null, me: null }
  aperta = false
  /** The user has just switched the filter off: a search does not switch it on again. */
  private spentoAMano = false

  private get ospitante() {
    return this.zelConfig.ospitante
  }
  get filtriBase() {
    return this.ospitante.filtriBase ?? ['dal', 'al', 'me']
  }

  get attivo() {
    return this.ospitante.testata.filtro !== null
  }
  private set attivo(attivo) {
    this.ospitante.testata.filtro = attivo ? this.record : null
  }

  cambiaDal(dal: Date | null) {
    const { al } = this.record
    if (dal && (!al || al < dal)) this.record.al = dal
  }
  cambiaAl(al: Date | null) {
    const { dal } = this.record
    if (dal && (!al || al < dal)) this.record.dal = al
  }

  /** Switched off, the filter frees the list at once; switched on, it waits for the next search. */
  cambiaAttivo() {
    this.attivo = !this.attivo
    this.spentoAMano = !this.attivo
    if (!this.attivo) this.ospitante.aggiornaStore()
  }

  applicaFiltri() {
    if (!this.campiValidi()) return
    const { dal, al } = this.record
    if (this.filtriBase.includes('al') && !dal && !al) this.record.al = oggi()
    this.aperta = false
    if (!this.spentoAMano) this.attivo = true
    this.spentoAMano = false
    this.ospitante.aggiornaStore()
  }

  ripristinaFiltri() {
    const iniziali = this.ospitante.filtriIniziali?.()
    for (const campo in this.record) this.record[campo] = iniziali?.[campo] ?? null
  }
}
