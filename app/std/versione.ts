// Taken now: the login may replace the page's address.
const PAGINA = location.href.replace(/[?#].*/, '')
const avvio = document.querySelector('script[type=module][src]')?.getAttribute('src')

/** Whether the server still gives out the client that is running, whose files it else may no longer have; `undefined` without an answer. */
export async function versioneServita(): Promise<'stessa' | 'nuova' | undefined> {
  try {
    const risposta = await fetch(PAGINA, { cache: 'no-store', signal: AbortSignal.timeout(20_000) })
    if (!risposta.ok) return undefined
    return avvio && !(await risposta.text()).includes(avvio) ? 'nuova' : 'stessa'
  } catch {
    return undefined
  }
}
