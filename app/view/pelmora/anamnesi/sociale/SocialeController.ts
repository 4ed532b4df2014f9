import { ZEL } from '@/data/ZEL'
import { ControllerDomande, storeRacconto, type Dettaglio } from '@/view/pelmora/anamnesi/ControllerDomande'
import { qimCaricaImpoVideata } from '@/view/store/Impostazioni'
import { leggiPermessoVideata } from '@/view/store/PermessoVideata'
import { risposteAbilitate } from '@/view/store/Risposte'

const WS = '/zel/qim/vz/ws'

export class SocialeController extends ControllerDomande {
  tipoTestata = 'AnamnesiSociale'
  override parametriSalva = { idTabella: 4 }
  override convalidaManuale = true
  store = storeRacconto(`${WS}/anamnesi/sociale`)

  /**
   * There are no questions without ICF settings. If these say "guided", the server may also refuse the questions, by refusing the
   * form's settings or the ICF permission: what these contain isn't used.
   */
  async leggiDomande() {
    const icf = await qimCaricaImpoVideata<{ guidata: 'T' | 'F' | null }>(`${WS}/icf/impostazioni/get`)
    if (!icf) return []
    const { idProfiloPwdDe } = ZEL.parametriGenerali
    if (icf.guidata === 'T')
      await Promise.all([
        qimCaricaImpoVideata(`${WS}/anamnesi/sociale/impostazioni/get`),
        leggiPermessoVideata('GestICF', { idProfiloPwdDe }),
      ])
    return risposteAbilitate(1, 140)
  }

  aDettaglio({ id, codRisposta, note }: Dettaglio) {
    return { id, codRisposta, note, descrizione: '', idRicovero: this.ospite!.idRicovero }
  }
}
