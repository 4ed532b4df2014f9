import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import AxeBuilder from '@axe-core/playwright'
import { test as base, expect, type Page } from '@playwright/test'

const build = resolve(process.env.CARTELLA_E2E!, 'build')
const importa = (nome: string) => import(pathToFileURL(`${build}/server/${nome}.js`).href)
const { creaBackend }: typeof import('../demo/backend') = await importa('backend')
const { avviaServer }: typeof import('../demo/server') = await importa('server')

interface Prova {
  /** Errors of the page that the test brings about on purpose; any other one fails it. */
  erroriAttesi: RegExp | undefined
}
interface Lavoratore {
  /** A client with its back end for each worker; `ricomincia` gives it the state of the first day. */
  server: { indirizzo: string; ricomincia(): void }
}

/** Fails on what a screen reader stumbles over and on text too faint to read. */
async function accessibile(page: Page) {
  // Nothing may be half faded in.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.evaluate(() => document.getAnimations().forEach((a) => a instanceof CSSTransition && a.finish()))
  const axe = new AxeBuilder({ page }).setLegacyMode().options({ preload: false, resultTypes: ['violations'] })
  const { violations } = await axe.analyze()
  const ostacoli = violations.map(({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`)
  expect(ostacoli, 'accessibility of the page').toEqual([])
}

export const test = base.extend<Prova, Lavoratore>({
  erroriAttesi: [undefined, { option: true }],

  server: [
    async ({}, use) => {
      let stato = creaBackend()
      const backend = { fetch: (richiesta: Request) => stato.fetch(richiesta) }
      const server = await avviaServer({ cartella: `${build}/client`, backend })
      await use({ indirizzo: server.indirizzo, ricomincia: () => (stato = creaBackend()) })
      await server.chiudi()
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
    const inattesi = errori.filter((errore) => !erroriAttesi?.test(errore))
    expect(inattesi, 'errors of the page').toEqual([])
  },

  page: async ({ page }, use, { errors }) => {
    await use(page)
    if (!errors.length && !page.isClosed() && page.url() !== 'about:blank') await accessibile(page)
  },
})

export { expect }

/** Signs in, through what the user is asked, and waits for the home. */
export async function entra(page: Page, utente: string, organizzazione = 'Residenze per anziani') {
  const home = page.getByRole('tab', { name: 'Home' })
  const organizzazioni = page.getByLabel('Organizzazione')
  const tipologia = page.getByLabel('Tipologia')
  const avanti = page.getByRole('button', { name: 'Entra' })

  // A session that was never logged out would stop the next one.
  if (page.url() !== 'about:blank') await page.evaluate(() => localStorage.clear())
  await page.goto(`/?${utente}&demo`)
  await expect(home.or(avanti)).toBeVisible()
  if (await organizzazioni.isVisible()) {
    await organizzazioni.selectOption(organizzazione)
    await avanti.click()
    await expect(home.or(tipologia)).toBeVisible()
  }
  if (await tipologia.isVisible()) await avanti.click()
  await expect(home).toBeVisible()
}
