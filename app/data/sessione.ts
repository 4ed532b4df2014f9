import { globals } from './globals'
import { richiedi } from './rete'

const TOKEN = 'zel_jwt_token'
const TOKEN_RINNOVO = 'zel_jwt_refresh_token'

/**
 * The tokens that this page signed in with. They are in the storage too, but none is taken from there: those are of whoever
 * signed in last in this browser, and a page that renewed them would end that session.
 */
const propri = new Map<string, string>()

export const conToken = () => propri.has(TOKEN)

/** An earlier life of the page has left its token behind. */
export const tokenRimasto = () => localStorage.getItem(TOKEN) !== null

/**
 * A new token counts as valid for at least this long: on a device whose clock is fast it would otherwise be expired at once,
 * every time.
 */
const UN_MINUTO = 60_000
/** Until when the token is good, by the device's clock. */
let scadenza = Infinity

/** Stores the tokens that a sign-in or a renewal gave; a server without token sessions gives none. */
export function salvaToken(token?: string, rinnovo?: string) {
  propri.clear()
  if (token) scadenza = Math.max((parseJwt(token).exp ?? Infinity) * 1000, Date.now() + UN_MINUTO)
  for (const [chiave, valore] of [
    [TOKEN, token],
    [TOKEN_RINNOVO, rinnovo],
  ] as const) {
    if (!valore) continue
    propri.set(chiave, valore)
    localStorage.setItem(chiave, valore)
  }
}

/** Wipes what a session left behind; `scaduta` tells one that ended without a logout. */
export function cancellaSessione({ scaduta }: { scaduta: boolean }) {
  propri.clear()
  // One that is still on its way would be for nobody.
  rinnovo = undefined
  localStorage.clear()
  localStorage.setItem('zelLogoutEseguito', 'T')
  localStorage.setItem('idProfiloPwdDeQim', '')
  if (scaduta) localStorage.setItem('zelTokenScaduto', 'T')
  sessionStorage.clear()
}

/** The payload of a token, or an empty one when the text is no token. */
export function parseJwt(token: string): { exp?: number } {
  try {
    const base64 = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/')
    const byte = Uint8Array.from(atob(base64), (c) => c.charCodeAt(0))
    return JSON.parse(new TextDecoder().decode(byte)) ?? {}
  } catch {
    return {}
  }
}

/** The two tokens of a session: one for its requests, one to renew it. */
export interface Gettoni {
  token: string
  refreshToken: string
}

let chiediAccesso = async (): Promise<Gettoni | undefined> => undefined
/** Sets who is asked for new tokens when a session can't be renewed; without an answer it ends. */
export const suSessioneFinita = (chiedi: typeof chiediAccesso) => void (chiediAccesso = chiedi)

let rinnovo: Promise<string> | undefined

/** Many requests may find the token expired at once: one renewal serves them all. */
const rinnova = () =>
  (rinnovo ??= chiediToken().finally(() => {
    rinnovo = undefined
  }))

/** Renews the token. Without an answer the request that needed it fails like any other, and what was typed stays on screen. */
async function chiediToken(): Promise<string> {
  const risposta = await richiedi(`${globals.PathWebService}/zel/gen/auth/refreshJwt`, {
    method: 'POST',
    headers: conIntestazione(propri.get(TOKEN_RINNOVO) ?? ''),
  })
  const busta = risposta.ok ? await risposta.json().catch(() => null) : null
  const [token, nuovoRinnovo] = String(busta?.data ?? '').split(';')
  if (token && nuovoRinnovo) {
    salvaToken(token, nuovoRinnovo)
    return token
  }
  const nuovi = await chiediAccesso()
  if (nuovi) {
    salvaToken(nuovi.token, nuovi.refreshToken)
    return nuovi.token
  }
  alert('Sessione terminata. Verrai reindirizzato al login')
  cancellaSessione({ scaduta: true })
  location.reload()
  // The page is being reloaded: the request that asked for the token must not go on meanwhile.
  return new Promise(() => {})
}

export const conIntestazione = (token: string) => ({ 'ZEL-JWT': `Bearer ${token}` })

/** Sends a request with the session's token, renewed when it is over; sign-in services carry none. */
export async function conSessione(indirizzo: string, manda: (intestazione?: object) => Promise<Response>): Promise<Response> {
  const token = propri.get(TOKEN)
  if (!token || /login/i.test(indirizzo)) return manda()
  const risposta = await manda(conIntestazione(Date.now() > scadenza ? await rinnova() : token))
  // The server's clock may be ahead of this device's, or it no longer knows the session: then the renewal ends it here too.
  return risposta.status === 401 ? manda(conIntestazione(await rinnova())) : risposta
}
