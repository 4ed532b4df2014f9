import { getPathServer, globals } from '@/data/globals'
import { chiama, invia, Rifiuto, ZelRootServer } from '@/data/http'
import { nelGuscio } from '@/device/guscio'
import { leggiCondivisa } from './servizi'

const MIME = new Map([
  ['pdf', 'application/pdf'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['bmp', 'image/bmp'],
  ['webp', 'image/webp'],
  ['txt', 'text/plain'],
  ['html', 'text/html'],
  ['htm', 'text/html'],
  ['csv', 'text/csv'],
  ['json', 'application/json'],
  ['xml', 'application/xml'],
  ['zip', 'application/zip'],
  ['doc', 'application/msword'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['xls', 'application/vnd.ms-excel'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
])
export const getMimeType = (estensione: string) => MIME.get(estensione.toLowerCase()) ?? 'application/octet-stream'

const estensione = (indirizzo: string) => indirizzo.slice(indirizzo.lastIndexOf('.') + 1)

const PAGINA = /(html|xml)$/
const FILMATO_O_SUONO = /\.(mp[34]|m4v|mpe?g|avi|wmv)$/i

/**
 * True for files that a browser only displays. Any other, such as a page that somebody uploaded, would run under the client's
 * own address.
 */
function soloDaVedere(indirizzo: string) {
  const tipo = MIME.get(estensione(indirizzo).toLowerCase())
  return tipo ? !PAGINA.test(tipo) : FILMATO_O_SUONO.test(indirizzo)
}

/** The address of a file on our server; whatever the path says, it never leads to another server. */
export const indirizzoFile = (filePath: string) => `${getPathServer()}/${filePath.replace(/^\/+/, '')}`

/**
 * Opens the file of an attachment in a window of its own, a page as its text. Call it within the tap, before anything is
 * awaited.
 */
export async function openAttachment(id: number): Promise<void> {
  // A browser lets a window open only during the tap: it waits there, empty, for its address. A phone hands the address to its viewer.
  const finestra = globals.AppIsNative ? null : window.open('about:blank')
  let indirizzo = ''
  try {
    const { success, data } = await chiama<{ filePath: string } | null>(`${ZelRootServer}/zel/qim/vz/ws/allegati/link`, {
      modulo: { id },
    })
    if (success && data) {
      const file = indirizzoFile(data.filePath)
      // The installed app hands the address to another program, which has no part in the session.
      indirizzo = soloDaVedere(file) || nelGuscio() ? file : await sorgenteFile(file)
    }
  } finally {
    if (!indirizzo) finestra?.close()
  }
  if (!indirizzo) return
  if (!finestra) {
    window.open(indirizzo, '_blank', 'noopener')
    return
  }
  finestra.opener = null
  finestra.location.replace(indirizzo)
}

/** The bytes of a file of the server. */
export async function getFile(indirizzo: string): Promise<Blob> {
  const filePath = indirizzo.slice(Math.max(0, indirizzo.indexOf('/zel')))
  const fileType = estensione(indirizzo)
  const risposta = await invia(`${ZelRootServer}/zel/gen/ws/general/getFile`, { parametri: { filePath, fileType } })
  // In place of the file comes the reason why there is none.
  if (fileType !== 'json' && risposta.headers.get('content-type')?.includes('json'))
    throw new Rifiuto((await risposta.json())?.message)
  return new Blob([await risposta.arrayBuffer()], { type: getMimeType(fileType) })
}

/** The server's version entries by their code, such as `VersionNumber`. */
export async function getVersionInfo(): Promise<Record<string, string>> {
  const voci = await leggiCondivisa<{ codice: string; valore: string }[] | null>(`${ZelRootServer}/zel/gen/auth/version`)
  return Object.fromEntries((voci ?? []).map(({ codice, valore }) => [codice, valore]))
}

/** From this version on, a server hands out its files through a service; an older one shows them at their own address. */
const CON_SERVIZIO_FILE = '2024_19.0'

/**
 * What to give a frame, an image or a window as its source, so that it shows a file of the server; a page shows as its text.
 * Whoever shows it calls `URL.revokeObjectURL` with it at the end.
 */
export async function sorgenteFile(indirizzo: string): Promise<string> {
  const { VersionNumber = CON_SERVIZIO_FILE } = await getVersionInfo()
  const conServizio = VersionNumber >= CON_SERVIZIO_FILE
  if (!conServizio && soloDaVedere(indirizzo)) return indirizzo
  const file = conServizio ? await getFile(indirizzo) : await (await invia(indirizzo)).blob()
  const tipo = getMimeType(estensione(indirizzo))
  return URL.createObjectURL(file.slice(0, file.size, PAGINA.test(tipo) ? 'text/plain;charset=utf-8' : tipo))
}
