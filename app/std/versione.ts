// Computed at once, because the login may replace the page's address later.
const PAGINA = location.href.replace(/[?#].*/, '')
/** The files that the page begins with. At least one's name changes with the content of any file of the client. */
const avvio = [...document.querySelectorAll('script[src]')].map((script) => script.getAttribute('src')!)

/**
 * Whether the server still hands out the client that is running; if not, files of this client may be gone. `undefined` means no
 * answer.
 */
export async function versioneServita(): Promise<'stessa' | 'nuova' | undefined> {
  try {
    const risposta = await fetch(PAGINA, { cache: 'no-store', signal: AbortSignal.timeout(20_000) })
    const pagina = await risposta.text()
    // What a network or a gateway answers in the server's place says nothing of its version.
    if (!pagina.includes('appLoadingIndicator')) return undefined
    return avvio.every((file) => pagina.includes(file)) ? 'stessa' : 'nuova'
  } catch {
    return undefined
  }
}
