import { chiama, Rifiuto, ZelRootServer } from '@/data/http'
import { scegliFoto } from '@/device/fotocamera'
import { msgShowError, msgShowText } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { unoAllaVolta } from '@/std/ordine'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import type { BagAllegati } from './apriAllegati'
import { inviaFoto } from './inviaFoto'
import { indirizzoVideo } from './video'

/** Adds a picture of the gallery, or the link to a video, to a registration. */
export class AllegatiInsertController extends ControllerModulo<
  { descrizione: string | null; percorso: string | null },
  BagAllegati
> {
  video = false

  override init() {
    this.riempi({ descrizione: null, percorso: null })
  }

  get completo() {
    const { descrizione, percorso } = this.record
    return Boolean(descrizione && (!this.video || percorso))
  }

  cambiaTipo() {
    this.video = !this.video
    this.init()
  }

  /** True when the attachment has arrived; else everything stays as typed. */
  readonly allega = unoAllaVolta(() => this.completo && (this.video ? this.allegaVideo() : this.allegaFoto()))

  private async allegaFoto() {
    const base64 = await scegliFoto()
    if (!base64) return false
    const { testata, anagraficaExtra, tipoAllegato: tipo } = this.zelConfig
    const destinazione = { idTestata: testata.id, tipo, descrizione: this.record.descrizione }
    msgShowText('', await inviaFoto(base64, anagraficaExtra, destinazione))
    return true
  }

  private async allegaVideo() {
    const nomeFile = indirizzoVideo(this.record.percorso!)
    if (!nomeFile) {
      msgShowError('', 'Il percorso non è il link di un video.')
      return false
    }
    const { testata, anagraficaExtra, tipoVideo: tipo } = this.zelConfig
    const corpo = {
      compilatore: idOperatore(),
      idRicovero: anagraficaExtra.idRicovero,
      idTestata: testata.id,
      descrizione: this.record.descrizione,
      nomeFile,
      tipo,
    }
    const { success, message } = await chiama(`${ZelRootServer}/zel/qim/vz/ws/allegati/uploadVideo`, { corpo })
    if (!success) throw new Rifiuto(message)
    msgShowText('', message)
    return true
  }
}
