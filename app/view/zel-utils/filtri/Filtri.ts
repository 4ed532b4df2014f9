import { ZEL } from '@/data/ZEL'
import { dmyIsGreater } from '@/std/date'
import { cambiato, clona, diversi } from '@/std/differenze'
import { siNoDi } from '@/std/valori'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'

/** The filters that lists have in common. */
export interface FiltriComuni {
  /** The day that is shown, always one. */
  data?: Date
  dal?: Date | null
  al?: Date | null
  sede?: number | null
  reparto?: number | null
  filtroMedico?: 'T' | 'F' | null
}

/** Whether only the residents of the doctor who is signed in are asked for: offered or imposed by the organisation. */
export const filtroMedico = () => {
  const { filtroMedico, filtroMedicoAttivo } = ZEL.parametriGenerali
  return siNoDi(Boolean(filtroMedico && filtroMedicoAttivo))
}

type Giorni = Pick<FiltriComuni, 'data' | 'dal' | 'al'>
/** Only those that there are. */
const giorniDi = (filtri: FiltriComuni): Giorni =>
  Object.fromEntries(Object.entries(filtri).filter(([campo]) => ['data', 'dal', 'al'].includes(campo)))

interface BagFiltri<Propri extends object> {
  /** Every filter of the list, as it is while nothing is chosen. */
  iniziali: () => FiltriComuni & NoInfer<Propri>
  applica: () => unknown
  /** The filters make sense as they are. */
  applicabili?: () => boolean
  /** Each choice counts at once; else the panel has a button that applies them together. */
  subito?: boolean
}

/**
 * What narrows a list down. `PannelloFiltri` shows the common filters that are among them; fields of the screen's own go into
 * its slot, by their `name`. The list asks with `valori`, which are those applied last.
 *
 *   filtri = new Filtri<{ codArea: number | null }>({
 *     iniziali: () => ({ dal: oggi(), al: oggi(), sede: null, reparto: null, filtroMedico: filtroMedico(), codArea: null }),
 *     applica: () => this.eventi.aggiornaStore(),
 *   })
 */
export class Filtri<Propri extends object = object> extends ControllerModulo<FiltriComuni & Propri, BagFiltri<Propri>> {
  valori: FiltriComuni & Propri
  /** The days that it began with. */
  private giorni: Giorni

  constructor(bag: BagFiltri<Propri>) {
    super(bag)
    this.riempi(bag.iniziali())
    this.valori = clona(this.record)
    this.giorni = giorniDi(this.record)
  }

  /** After midnight days that nobody has chosen move on, and the list is asked for theirs: true when they have. */
  giraGiorno() {
    const prima = this.giorni
    this.giorni = giorniDi(this.zelConfig.iniziali())
    const intatti = [this.record, this.originale!, this.valori].filter((filtri) => !diversi(giorniDi(filtri), prima))
    for (const filtri of intatti) Object.assign(filtri, this.giorni)
    const girati = intatti.includes(this.valori) && diversi(this.giorni, prima)
    if (girati) void this.zelConfig.applica()
    return girati
  }

  /** True when a filter keeps something off the list. */
  get attivi() {
    const tutto: FiltriComuni = this.zelConfig.iniziali()
    if (tutto.filtroMedico) tutto.filtroMedico = 'F'
    return cambiato(tutto, this.valori)
  }

  applica() {
    this.valori = clona(this.record)
    return this.zelConfig.applica()
  }

  /** The other end of the period has followed the one that was moved past it. */
  protected riordinato(_estremo: 'dal' | 'al'): void {}

  override suCambio(campo: string) {
    const periodo: FiltriComuni = this.record
    if ((campo === 'dal' || campo === 'al') && periodo.dal && periodo.al && dmyIsGreater(periodo.dal, periodo.al)) {
      periodo.dal = periodo.al = periodo[campo]
      this.riordinato(campo)
    }
    if (!this.zelConfig.subito) return
    // The list goes on showing a day that was emptied: so does the field.
    if ((campo === 'dal' || campo === 'al') && !periodo[campo]) periodo[campo] = this.valori[campo]
    else void this.applica()
  }
}
