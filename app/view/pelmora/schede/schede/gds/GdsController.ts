import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { GDS, GdsStore, valoriTest, type Gds } from './Gds'

export class GdsController extends ControllerGenSchedeVal<Gds> {
  tipoTestata = 'Gds'
  store = new GdsStore('/zel/qim/vz/ws/skval/gds')
  override sottoTipoTestata = this.codiceModulo
  override domande = GDS
  override titoloPunteggio = 'PUNTEGGIO:'

  override aRecord(record: Gds) {
    const { id, note, scadenza } = record
    return { id, valoriTest: valoriTest(record), note, scadenza }
  }
}
