import { globals } from '@/data/globals'

let server = 0

/** Gives a test a server of its own: what the client reads only once from each is read anew. */
export function nuovoServer() {
  globals.PathWebService = `http://server-${++server}`
}
