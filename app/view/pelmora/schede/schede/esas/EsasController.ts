import { RecordStore } from '@/data/RecordStore'
import { traduci } from '@/std/traduci'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/componenti/all/ControllerGenSchedeVal'
import { ESAS, esas, MOTIVI, type Esas } from './Esas'

export class EsasController extends ControllerGenSchedeVal<Esas> {
  tipoTestata = 'Esas'
  store = new RecordStore(esas, '/zel/qim/vz/ws/skval/esas')
  override domande = ESAS
  override validitaProposta = false

  /** Somebody else than the resident has filled it in. */
  get compilatoDaAltri() {
    return this.record.medCompilato === 'T' || this.record.famCompilato === 'T'
  }
  override suCambio(campo: string) {
    if (campo.endsWith('Compilato') && !this.compilatoDaAltri) for (const [motivo] of MOTIVI) this.record[motivo] = 'F'
  }

  /** No band is known for the sum of symptoms. */
  override get totali(): Totale[] {
    return [{ ref: 'TotTest', titolo: `${traduci('TOTALE_PUNTEGGIO')}:`, valore: `${this.punteggio}/100` }]
  }
  override controllaCampiTest() {
    const senzaNota = this.record.motivoAltro === 'T' && !this.record.note
    return [...(senzaNota ? ['Campo note non compilato'] : []), ...super.controllaCampiTest()]
  }
  override aRecord(record: Esas) {
    return { ...record, id: String(record.id) }
  }
  override dopoAnnulla(idTestata: number) {
    return this.aggiornaStore({ idTestata })
  }
}
