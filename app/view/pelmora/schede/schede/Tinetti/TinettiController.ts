import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import { punteggio } from '@/view/zel-utils/schede/domande'
import { ANDATURA, EQUILIBRIO, tinetti, type Tinetti } from './Tinetti'

/** The highest total that tells of a risk of falls. */
const A_RISCHIO = 19

export interface BagTinetti {
  /** The registration of the Morse scale that it was asked for with. */
  progrMorse?: number | null
}

export class TinettiController extends ControllerGenSchedeVal<Tinetti> {
  tipoTestata = 'Tinetti'
  store = new RecordStore(tinetti, '/zel/qim/vz/ws/skval/tinetti')
  override domande = [...ANDATURA, ...EQUILIBRIO]
  override salvaPunteggio = true
  override tornaAllUltima = true
  override siElimina = false

  get punteggioAndatura() {
    return punteggio(ANDATURA, this.record)
  }
  get punteggioEquilibrio() {
    return punteggio(EQUILIBRIO, this.record)
  }
  /** Only asked for where the Morse scale has raised the question. */
  private get rischioCadute() {
    if (!this.record.progrMorse || this.parziale) return ''
    return this.punteggio > A_RISCHIO ? ' - Non a rischio cadute' : ' - A rischio cadute'
  }

  override get totali(): Totale[] {
    const totale = this.punteggio
    return [
      { ref: 'TotAndatura', titolo: 'TOT_ANDATURA', valore: `${this.punteggioAndatura}/12` },
      { ref: 'TotEquilibrio', titolo: 'TOT_EQUILIBRIO', valore: `${this.punteggioEquilibrio}/16` },
      { ref: 'TotTest', titolo: 'Punteggio', valore: `${totale} ${this.descrizioneFascia(totale)}${this.rischioCadute}` },
    ]
  }

  private get bag(): BagPagina & BagTinetti {
    return this.pagina.zelConfig
  }
  /** The first one written from the Morse scale carries its registration. */
  protected override get predefiniti() {
    return { ...super.predefiniti, progrMorse: this.bag.progrMorse ?? null }
  }
  override dopoSalva() {
    delete this.bag.progrMorse
  }
  override cambioOspite() {
    delete this.bag.progrMorse
    super.cambioOspite()
  }
}
