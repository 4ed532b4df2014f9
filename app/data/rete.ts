/** No answer, or an answer that is not the service's own: what was asked may or may not have been done. */
export class SenzaRisposta extends Error {
  override name = 'SenzaRisposta'
}

/** Sends a request. The screen may be locked meanwhile, so it gives up after a minute, later when there is much to send. */
export async function richiedi(url: string, init: RequestInit): Promise<Response> {
  const byte = typeof init.body === 'string' ? init.body.length : 0
  let risposta: Response
  try {
    risposta = await fetch(url, { ...init, signal: AbortSignal.timeout(60_000 + byte / 20) })
  } catch (errore) {
    throw new SenzaRisposta(String(errore), { cause: errore })
  }
  // A gateway that doesn't reach the server, as while that one starts anew.
  if (risposta.status >= 502 && risposta.status <= 504) throw new SenzaRisposta(`HTTP ${risposta.status}`)
  return risposta
}
