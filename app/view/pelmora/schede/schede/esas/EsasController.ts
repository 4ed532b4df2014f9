import { RecordStore } from '@/data/RecordStore'
import { traduci } from '@/std/traduci'
import { ControllerSenzaTotale } from '@/view/pelmora/schede/schede/ControllerSenzaTotale'
import { ESAS, esas, MOTIVI, type Esas } from './Esas'

export class EsasController extends ControllerSenzaTotale<Esas> {
  tipoTestata = 'Esas'
  store = new RecordStore(esas, '/zel/qim/vz/ws/skval/esas')
  override domande = ESAS
  override titoloPunteggio = `${traduci('TOTALE_PUNTEGGIO')}:`
  /** The trend shows each symptom. */
  override punteggioMax = 10

  /** Somebody else than the resident has filled it in. */
  get compilatoDaAltri() {
    return this.record.medCompilato === 'T' || this.record.famCompilato === 'T'
  }
  override suCambio(campo: string) {
    if (campo.endsWith('Compilato') && !this.compilatoDaAltri) for (const [motivo] of MOTIVI) this.record[motivo] = 'F'
  }

  override controllaCampiTest() {
    const senzaNota = this.record.motivoAltro === 'T' && !this.record.note
    return [...(senzaNota ? ['Campo note non compilato'] : []), ...super.controllaCampiTest()]
  }
}
