import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { ERRORI, errori, spmsq, type Spmsq } from './Spmsq'

export class SpmsqController extends ControllerGenSchedeVal<Spmsq> {
  tipoTestata = 'SPMSQ'
  store = new RecordStore(spmsq, '/zel/qim/vz/ws/skval/spmsq')
  override provvedimentiInModifica = false
  /** The first empty field comes after the questions, so writing doesn't begin there. */
  override fuocoSuNuovo = false
  override parametriLettura = {}
  override parametriSalva = {}
  /** No question needs an answer: only this value can be wrong. */
  override testoMancanti = 'Il valore VCOG va da 0 a 10, senza decimali'

  override suCambio(campo: string) {
    if (campo === 'nonSomministrabile') for (const { name } of ERRORI) this.record[name] = 'F'
  }

  protected override get daConfermare() {
    if (this.nonSomministrabile || this.punteggio || this.giaValutata) return undefined
    return { domanda: 'Nessuna risposta è segnata come sbagliata. Registrare 0 errori?' }
  }

  /** The number of wrong answers. */
  override get punteggio() {
    return ERRORI.filter(({ name }) => this.record[name] === 'T').length
  }
  override get totali(): Totale[] {
    const totale = { ref: 'TotTest', titolo: this.titoloPunteggio, valore: `${this.punteggio}/${ERRORI.length}` }
    return [totale, { ref: 'DescrizionePunteggio', valore: this.descrizioneFascia(this.punteggio) }]
  }

  override aRecord(record: Spmsq) {
    return {
      ...record,
      ...errori(record),
      nonSomministrabile: record.nonSomministrabile === 'T' ? 'T' : null,
      certificatoProblComp: record.certificatoProblComp ?? undefined,
      punteggioMassimo: this.punteggio,
    }
  }
}
