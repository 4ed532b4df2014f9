import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { domandaNonCompilata } from '@/view/zel-utils/schede/domande'
import { CGII, cgii, type Cgii } from './Cgii'

export class CgiiController extends ControllerGenSchedeVal<Cgii> {
  tipoTestata = 'Cgii'
  store = new RecordStore(cgii, '/zel/qim/vz/ws/skval/cgii')
  override domande = CGII
  /** The answer says in words what its number means, so no band has to. */
  override conFasce = false
  override titoloPunteggio = 'PUNTEGGIO:'
  override punteggioMax = 7
  override provvedimentiInModifica = false
  override parametriLettura = {}
  override parametriSalva = {}
  override testoMancanti = domandaNonCompilata('CGII_DOMANDA1')
}
