import type { Backend } from './backend'

/** Milliseconds from the broken connection until the server has finished. */
export const DOPO = 3000

/**
 * A back end behind a connection that can break: after `interrompi` the next save gets no response, but the server finishes it
 * seconds later.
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
