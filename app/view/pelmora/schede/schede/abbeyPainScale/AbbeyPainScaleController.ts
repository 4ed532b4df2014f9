import { RecordStore } from '@/data/RecordStore'
import { traduci } from '@/std/traduci'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { ABBEY, abbey, DOLORE, type Abbey } from './AbbeyPainScale'

export class AbbeyPainScaleController extends ControllerGenSchedeVal<Abbey> {
  tipoTestata = 'AbbeyPainScale'
  store = new RecordStore(abbey, '/zel/qim/vz/ws/skval/abbeyPainScale')
  override domande = ABBEY
  override conFasce = false
  override vettorePunteggi = DOLORE
  override punteggioMax = 18
  override tornaAllUltima = true

  override get totali(): Totale[] {
    return [
      { ref: 'TotTest', titolo: this.titoloPunteggio, valore: `${this.punteggio}/${this.punteggioMax}` },
      { ref: 'DescrizionePunteggio', titolo: 'DESCRIZIONE:', valore: traduci(this.descrizioneFascia(this.punteggio)) },
    ]
  }
  /** The pain level shows while the answers are given. */
  override get totaliVisibili() {
    return this.dirty || super.totaliVisibili
  }
  /** Each answer still to come can only add to the pain: it takes all of them to say that there is none. */
  protected override get valutato() {
    return super.valutato || (this.dirty && this.punteggio > DOLORE[0]!.punteggioMax)
  }
}
