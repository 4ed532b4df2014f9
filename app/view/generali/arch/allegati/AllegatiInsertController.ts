import { chiama, Rifiuto, ZelRootServer } from '@/data/http'
import { scegliFoto } from '@/device/fotocamera'
import { msgShowError, msgShowText } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { unoAllaVolta } from '@/std/ordine'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import type { BagAllegati } from './apriAllegati'
import { inviaFoto } from './inviaFoto'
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
    const { testata, anagraficaExtra, tipoAllegato: tipo } = this.zelConfig
    const destinazione = { idTestata: testata.id, tipo, descrizione: this.descrizione }
    msgShowText('', await inviaFoto(base64, anagraficaExtra, destinazione))
    return true
  }

  private async allegaVideo() {
    const nomeFile = indirizzoVideo(this.percorso!)
    if (!nomeFile) {
      msgShowError('', 'Il percorso non è il link di un video.')
      return false
    }
    const { testata, anagraficaExtra, tipoVideo: tipo } = this.zelConfig
    const corpo = {
      compilatore: idOperatore(),
      idRicovero: anagraficaExtra.idRicovero,
      idTestata: testata.id,
      descrizione: this.descrizione,
      nomeFile,
      tipo,
    }
    const { success, message } = await chiama(`${ZelRootServer}/zel/qim/vz/ws/allegati/uploadVideo`, { corpo })
    if (!success) throw new Rifiuto(message)
    msgShowText('', message)
    return true
  }
}
