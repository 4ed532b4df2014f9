import type { Backend } from './backend'

/** How many milliseconds after the connection broke the server has finished. */
export const DOPO = 3000

/**
 * A back end behind a connection that can break: `interrompi` cuts the next save off, so that the client gets no answer, and
 * the server finishes it all the same, seconds later.
 */
export function conInterruzioni(backend: Backend) {
  let prossima = false
  return {
    interrompi() {
      prossima = true
      return 'The connection breaks under the next save.'
    },
    async fetch(richiesta: Request) {
      if (!prossima || richiesta.method === 'GET' || richiesta.url.includes('/gen/auth/')) return backend.fetch(richiesta)
      prossima = false
      setTimeout(() => backend.fetch(richiesta), DOPO)
      throw new TypeError('The connection is broken')
    },
  }
}
