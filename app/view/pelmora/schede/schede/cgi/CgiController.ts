import type { Parametri } from '@/data/http'
import { RecordStore } from '@/data/RecordStore'
import { ControllerGenSchedeVal, type Totale } from '@/view/zel-utils/componenti/all/ControllerGenSchedeVal'
import type { RecordTestata } from '@/view/zel-utils/registrazione/Testata'
import { CGI, cgi, type Cgi } from './Cgi'

export class CgiController extends ControllerGenSchedeVal<Cgi> {
  tipoTestata = 'Cgi'
  store = new RecordStore(cgi, '/zel/qim/vz/ws/skval/cgi')
  /** Those that need an answer. */
  override domande = CGI
  override conFasce = false
  override provvedimentiInModifica = false
  override parametriSalva = {}

  override parametriCarica({ id }: RecordTestata): Parametri {
    return { id }
  }
  /** Its answers are impressions, which make no sum. */
  override get totali(): Totale[] {
    return []
  }
}
