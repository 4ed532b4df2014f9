import type { VocePastiglia } from '@/view/zel-utils/campi/Pastiglie.vue'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import { contiene } from '@/view/zel-utils/elenco/contiene'
import { Filtri, filtroMedico } from '@/view/zel-utils/filtri/Filtri'

/** A kind of reading or event that the warnings board can show. */
export interface ParametroWarning {
  boxLabel: string
  name?: string | number | null
  inputValue: string
}

/** A resident whom the board shows. */
interface OspiteWarning {
  nominativo: string
  idRicovero: number
}

/** The warnings board, as the list beside it knows it. */
export interface BachecaWarning {
  readonly parametri: readonly ParametroWarning[]
  /** What the next load asks for. */
  soloWarning: 'T' | 'F'
  provvedimenti: 'T' | 'F'
  /** Loads the residents of every site. */
  caricaTutti(): void
  caricaSede(sede: number, reparto: number | null): void
}

/** The residents that the warnings board shows, each to be hidden or shown, and the board's filters. */
export class ListaOspitiMultiController extends ZELViewController<{ bacheca: BachecaWarning }> {
  readonly filtri = new Filtri({
    iniziali: () => ({ sede: null, reparto: null, filtroMedico: filtroMedico() }),
    applicabili: () => this.scelti.length > 0,
    applica: () => this.applicaFiltri(),
  })
  nome = ''
  readonly pastiglie: readonly VocePastiglia[] = this.zelConfig.bacheca.parametri.map(({ boxLabel, name, inputValue }) => ({
    html: boxLabel,
    zelInputValue: name ? `${inputValue},${name}` : inputValue,
  }))
  /** Values of the chips that are on. */
  scelti = this.pastiglie.map(({ zelInputValue }) => zelInputValue)
  /** The codes last applied, each with a semicolon behind it; none until the user applies some. */
  listaParametri = ''

  /** Whom the board shows; nobody while it has nothing to show. */
  ospiti: readonly OspiteWarning[] = []
  /** Stays that the user has hidden; they stay so when the board loads again. */
  private readonly hiddenOspiti = new Set<number>()

  /** The board hands over the residents of each load. */
  mostraOspiti(ospiti: readonly OspiteWarning[]) {
    this.ospiti = ospiti
  }

  get righe() {
    return this.ospiti.filter(({ nominativo }) => contiene(nominativo, this.nome))
  }

  /** Whether the board shows a resident's readings. */
  mostrato(idRicovero: number) {
    return !this.hiddenOspiti.has(idRicovero)
  }

  /** The residents of the board whose readings show. */
  get mostrati() {
    return this.ospiti.filter(({ idRicovero }) => this.mostrato(idRicovero))
  }
  set mostrati(mostrati) {
    const visti = new Set(mostrati.map(({ idRicovero }) => idRicovero))
    for (const { idRicovero } of this.ospiti) {
      if (visti.has(idRicovero)) this.hiddenOspiti.delete(idRicovero)
      else this.hiddenOspiti.add(idRicovero)
    }
  }

  get tuttiScelti() {
    return this.scelti.length === this.pastiglie.length
  }

  cambiaTutti() {
    this.scelti = this.tuttiScelti ? [] : this.pastiglie.map(({ zelInputValue }) => zelInputValue)
  }

  applicaFiltri() {
    const { bacheca } = this.zelConfig
    const { sede, reparto = null } = this.filtri.valori
    this.listaParametri = this.scelti.map((codice) => `${codice};`).join('')
    if (sede) bacheca.caricaSede(sede, reparto)
    else bacheca.caricaTutti()
  }
}
