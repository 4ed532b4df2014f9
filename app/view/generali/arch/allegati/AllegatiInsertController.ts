import { chiama, Rifiuto, ZelRootServer } from '@/data/http'
import { scegliFoto } from '@/device/fotocamera'
import { FormattaData } from '@/std/date'
import { msgShowError, msgShowText } from '@/std/messaggi'
import { adesso } from '@/std/oggi'
import { idOperatore } from '@/std/operatore'
import { unoAllaVolta } from '@/std/ordine'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'
import type { BagAllegati } from './apriAllegati'
import { indirizzoVideo } from './video'

/** Adds a picture of the gallery, or the link to a video, to a registration. */
export class AllegatiInsertController extends ZELViewController<BagAllegati> {
  video = false
  descrizione: string | null = null
  percorso: string | null = null

  get completo() {
    return Boolean(this.descrizione && (!this.video || this.percorso))
  }

  cambiaTipo() {
    this.video = !this.video
    this.descrizione = this.percorso = null
  }

  /** True when the attachment has arrived; else everything stays as typed. */
  readonly allega = unoAllaVolta(() => this.completo && (this.video ? this.allegaVideo() : this.allegaFoto()))

  private async allegaFoto() {
    const base64 = await scegliFoto()
    if (!base64) return false
    const nomeFile = `${this.zelConfig.anagraficaExtra.nominativo}_${FormattaData(adesso(), 'd-m-Y_H-i')}.jpeg`
    return this.invia('upload64', { id: '-9999', nomeFile, tipo: this.zelConfig.tipoAllegato, base64 })
  }

  private async allegaVideo() {
    const nomeFile = indirizzoVideo(this.percorso!)
    if (nomeFile) return this.invia('uploadVideo', { nomeFile, tipo: this.zelConfig.tipoVideo })
    msgShowError('', 'Il percorso non è il link di un video.')
    return false
  }

  private async invia(servizio: string, campi: object) {
    const { testata, anagraficaExtra } = this.zelConfig
    const corpo = {
      compilatore: idOperatore(),
      idRicovero: anagraficaExtra.idRicovero,
      idTestata: testata.id,
      descrizione: this.descrizione,
      ...campi,
    }
    const { success, message } = await chiama(`${ZelRootServer}/zel/qim/vz/ws/allegati/${servizio}`, { corpo })
    if (!success) throw new Rifiuto(message)
    msgShowText('', message)
    return true
  }
}
