import { getPathServer, globals } from '@/data/globals'
import { chiama, invia, ZelRootServer } from '@/data/http'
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

/** The address of a file on our server; no path leads to another one. */
export const indirizzoFile = (filePath: string) => `${getPathServer()}/${filePath.replace(/^\/+/, '')}`

/** Opens the file of an attachment in a window of its own. Call it within the tap, before anything is awaited. */
export async function openAttachment(id: number): Promise<void> {
  // A browser lets a window open only during the tap: it waits there, empty, for its address. A phone hands the address to its viewer.
  const finestra = globals.AppIsNative ? null : window.open('about:blank')
  let indirizzo = ''
  try {
    const { success, data } = await chiama<{ filePath: string } | null>(`${ZelRootServer}/zel/qim/vz/ws/allegati/link`, {
      modulo: { id },
    })
    if (success && data) indirizzo = indirizzoFile(data.filePath)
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
  const fileType = indirizzo.slice(indirizzo.lastIndexOf('.') + 1)
  const risposta = await invia(`${ZelRootServer}/zel/gen/ws/general/getFile`, { parametri: { filePath, fileType } })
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
 * What to give a frame or an image as its source, so that it shows a file of the server.
 * Whoever shows it calls `URL.revokeObjectURL` with it at the end.
 */
export async function sorgenteFile(indirizzo: string): Promise<string> {
  const { VersionNumber = CON_SERVIZIO_FILE } = await getVersionInfo()
  if (VersionNumber < CON_SERVIZIO_FILE) return indirizzo
  const file = await getFile(indirizzo)
  // A page that somebody uploaded shows as text: in a frame of ours it would run with the rights of the session.
  return URL.createObjectURL(/\/(html|xml)$/.test(file.type) ? file.slice(0, file.size, 'text/plain') : file)
}
