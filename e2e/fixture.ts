import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { test as base, expect } from '@playwright/test'
import type { creaBackend } from '../demo/backend'
import type { avviaServer } from '../demo/server'

const build = resolve(process.env.CARTELLA_E2E!, 'build')
const importa = (nome: string) => import(pathToFileURL(`${build}/server/${nome}.js`).href)
const backend: { creaBackend: typeof creaBackend } = await importa('backend')
const server: { avviaServer: typeof avviaServer } = await importa('server')

interface Prova {
  /** Errors of the page that the test brings about on purpose; any other one fails it. */
  erroriAttesi: RegExp | undefined
}
interface Lavoratore {
  server: { indirizzo: string; ricomincia(): void }
}

export const test = base.extend<Prova, Lavoratore>({
  erroriAttesi: [undefined, { option: true }],

  server: [
    async ({}, use) => {
      let stato = backend.creaBackend()
      const avviato = await server.avviaServer({
        cartella: `${build}/client`,
        backend: { fetch: (richiesta) => stato.fetch(richiesta) },
      })
      await use({ indirizzo: avviato.indirizzo, ricomincia: () => (stato = backend.creaBackend()) })
      await avviato.chiudi()
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ server }, use) => {
    server.ricomincia()
    await use(server.indirizzo)
  },

  context: async ({ context, erroriAttesi }, use) => {
    const errori: string[] = []
    context.on('weberror', (errore) => errori.push(String(errore.error().stack)))
    context.on('console', (riga) => riga.type() === 'error' && errori.push(riga.text()))
    await use(context)
    expect(errori.filter((errore) => !erroriAttesi?.test(errore))).toEqual([])
  },
})

export { expect }
