import { Rifiuto } from '@/data/http'
import { nelGuscio } from './guscio'

/** A picture as Base64 text, or nothing when the user gave up. */
type Foto = Promise<string | undefined>

export const scattaFoto = (): Foto => (nelGuscio() ? daPlugin('CAMERA') : daFile(true))
export const scegliFoto = (): Foto => (nelGuscio() ? daPlugin('PHOTOS') : daFile(false))

async function daPlugin(origine: 'CAMERA' | 'PHOTOS'): Foto {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    const foto = await Camera.getPhoto({
      source: origine === 'CAMERA' ? CameraSource.Camera : CameraSource.Photos,
      resultType: CameraResultType.Base64,
      quality: 90,
      correctOrientation: true,
      saveToGallery: true,
    })
    return foto.base64String
  } catch (errore) {
    if (/cancel/i.test(String(errore))) return
    throw new Rifiuto("Impossibile ottenere la foto. Controllare che l'app abbia il permesso di usare la fotocamera.")
  }
}

async function daFile(scatta: boolean): Foto {
  const campo = document.createElement('input')
  campo.type = 'file'
  campo.accept = 'image/*'
  campo.hidden = true
  if (scatta) campo.capture = 'environment'
  // Some browsers forget a field that is not on the page before its picture arrives.
  document.body.append(campo)
  try {
    const file = await new Promise<File | undefined>((risolvi) => {
      campo.onchange = () => risolvi(campo.files?.[0])
      campo.oncancel = () => risolvi(undefined)
      campo.click()
    })
    return file && (await base64(file))
  } finally {
    campo.remove()
  }
}

const base64 = (file: File) =>
  new Promise<string>((risolvi, rifiuta) => {
    const lettore = new FileReader()
    lettore.onload = () => risolvi(String(lettore.result).split(',')[1] ?? '')
    lettore.onerror = () => rifiuta(lettore.error)
    lettore.readAsDataURL(file)
  })
