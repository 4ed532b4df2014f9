import { FormattaData, giorniDopo } from '@/std/date'
import { traduci } from '@/std/traduci'
import { ControllerElenco } from './ControllerElenco'
import type { Filtro } from './Testata'

/** A list of how things are with a resident, or were on the day that the user looks for. */
export abstract class ControllerSituazione<R extends object> extends ControllerElenco<R> {
  testata = { filtro: null as Filtro | null }
  readonly filtriBase = []
  /** What the list shows, as it was asked for. */
  contesto = ''

  /** What is no longer so is listed as well. */
  protected get storico() {
    return this.testata.filtro?.storico === 'T'
  }
  private get giorno() {
    return (this.testata.filtro?.situazioneAl ?? null) as Date | null
  }
  /** Until when; all of the day looked for belongs to it. */
  protected get dataAl() {
    const { giorno } = this
    return giorno ? giorniDopo(giorno, 1) : undefined
  }

  /** What else than the present the list shows, in words; the day is added to it. */
  protected abstract readonly parole: readonly (string | false)[]

  private descriviContesto() {
    const parti = [...this.parole, this.giorno && traduci('SITUAZIONE_AL') + FormattaData(this.giorno)].filter(Boolean)
    return traduci('STAI_VISUALIZZANDO') + (parti.join(', ') || traduci('SITUAZIONE_ATTUALE'))
  }

  override cambioOspite() {
    this.testata.filtro = null
    super.cambioOspite()
  }
  override aggiornaStore() {
    this.contesto = this.descriviContesto()
    return super.aggiornaStore()
  }
}
