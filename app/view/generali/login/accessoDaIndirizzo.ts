import type { Credenziali } from './credenziali'

/** A sign-in that the page's address asks for. */
export interface AccessoDaIndirizzo {
  credenziali: Credenziali
  /** Institution to choose. */
  codEntePwd?: string
}

/** Where reloading the page leads once the parameters are gone. */
const PAGINA_LOGIN = '/zel/login.html'

function decodifica(testo: string) {
  try {
    return decodeURI(testo)
  } catch {
    return testo
  }
}

/** Takes credentials out of the address bar and of the history. */
function nascondi(percorso: string) {
  // Pictures and files that are still to be fetched lie beside the page that was opened, not beside the new address.
  const base = document.createElement('base')
  base.href = new URL('.', document.baseURI).href
  document.head.prepend(base)
  history.replaceState(null, '', location.origin + percorso)
}

/** Takes the sign-in parameters from the page's address, where they don't stay. */
export function prendiAccessoDaIndirizzo(): AccessoDaIndirizzo | undefined {
  const code = new URLSearchParams(location.search).get('code')
  if (code !== null) {
    nascondi(location.pathname)
    return { credenziali: { code, oAuthType: 'Azure' } }
  }
  const [, ...parti] = location.href.split('?')
  const parametri = parti.at(-1)
  if (!parametri) return undefined
  nascondi(PAGINA_LOGIN)
  // The parameters are told apart by their position; the fourth is a module number that this client doesn't need.
  const [username, password, codEntePwd, , cdc] = decodifica(parametri.replace('loginParams=', '')).split('&')
  return { credenziali: { username, password, cdc, encrypt: 'T' }, codEntePwd }
}
