import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { CGI, cgi, type Cgi } from './Cgi'

export class CgiController extends ControllerGenSchedeVal<Cgi> {
  tipoTestata = 'Cgi'
  store = new RecordStore(cgi, '/zel/qim/vz/ws/skval/cgi')
  override domande = CGI
  /** There is no total: the answers are impressions. */
  override conTotale = false
  override provvedimentiInModifica = false
  override parametriLettura = {}
  override parametriSalva = {}
}
