// Computed at once, because the login may replace the page's address later.
const PAGINA = location.href.replace(/[?#].*/, '')
const avvio = document.querySelector('script[type=module][src]')?.getAttribute('src')

/**
 * Whether the server still hands out the client that is running; if not, files of this client may be gone. `undefined` means no
 * answer.
 */
export async function versioneServita(): Promise<'stessa' | 'nuova' | undefined> {
  try {
    const risposta = await fetch(PAGINA, { cache: 'no-store', signal: AbortSignal.timeout(20_000) })
    if (!risposta.ok) return undefined
    return avvio && !(await risposta.text()).includes(avvio) ? 'nuova' : 'stessa'
  } catch {
    return undefined
  }
}
