import type { Page } from '@playwright/test'
import { entra, expect, finestra, nuovaRegistrazione, rispondi, test } from './fixture'

test.use({ erroriAttesi: /Failed to load resource|dynamically imported module|Unable to preload CSS|guasto/ })

const tocca = (page: Page, nome: string | RegExp) => page.getByRole('button', { name: nome }).click()

test('a part of the client that does not arrive is asked for again, or comes with its new version', async ({ page }) => {
  const riprova = page.getByRole('button', { name: 'Riprova' })
  await page.route(/avvio-.*\.js/, (file) => file.abort())
  await page.goto('/')
  await expect(riprova).toBeVisible()
  await page.unroute(/avvio-.*\.js/)
  await riprova.click()
  await expect(page.getByLabel('Username')).toBeVisible()

  await page.route(/comuni-.*\.js/, (file) => file.abort())
  const entrata = entra(page, 'infermiera')
  await expect(riprova).toBeVisible({ timeout: 20_000 })
  await page.unroute(/comuni-.*\.js/)
  await riprova.click()
  await entrata

  // The screens are fetched ahead: those that are to be missing are so from the beginning.
  await page.route(/Catetere-.*\.js/, (file) => file.abort())
  await page.route(/EsameObiettivo-.*\.js/, (file) => file.fulfill({ status: 404 }))
  await tocca(page, 'Fascicolo')
  await page.getByText('ABRAMI ADELINA').click()
  await tocca(page, /^Scheda catetere$/)
  await expect(riprova).toBeVisible()
  await page.unroute(/Catetere-.*\.js/)
  await riprova.click()
  await expect(page.getByText(/Chiuso il: .*da: /s)).toBeVisible()
  await tocca(page, 'Torna al menu')

  await page.route(
    (indirizzo) => indirizzo.pathname === '/',
    (file) => file.fulfill({ contentType: 'text/html', body: '<script type="module" src="./assets/nuova.js"></script>' }),
  )
  await tocca(page, 'Esame Obiettivo')
  await expect(page.getByText('È uscita una nuova versione')).toBeVisible()
  await tocca(page, 'Ricarica')
  await rispondi(page, /non è ancora salvato/, 'Si')
  await expect(page.getByLabel('Username')).toBeVisible()
})

/** The next call of what the program relies on fails, as a fault of its own would. */
const rompi = (page: Page, [oggetto, funzione]: ['Object', 'fromEntries'] | ['JSON', 'stringify']) =>
  page.evaluate(
    ([o, f]) => {
      const padrone = window[o as 'JSON'] as unknown as Record<string, unknown>
      const sana = padrone[f]
      padrone[f] = () => {
        padrone[f] = sana
        throw new TypeError('guasto')
      }
    },
    [oggetto, funzione] as const,
  )

test('a command that breaks says so, and what was typed stays', async ({ page }) => {
  await entra(page, 'infermiera')
  await tocca(page, 'Fascicolo')
  await page.getByText('ABRAMI ADELINA').click()
  await tocca(page, 'Esame Obiettivo')
  const avviso = finestra(page, /Operazione non riuscita/).getByRole('button', { name: 'OK' })
  await expect(page.getByRole('button', { name: 'Nuova registrazione' })).toBeVisible()
  await rompi(page, ['Object', 'fromEntries'])
  await tocca(page, 'Nuova registrazione')
  await avviso.click()

  await nuovaRegistrazione(page)
  await page.getByLabel('Peso (kg)').fill('61')
  await rompi(page, ['JSON', 'stringify'])
  await tocca(page, 'Conferma')
  await avviso.click()
  await expect(page.getByLabel('Peso (kg)')).toHaveValue('61')
  await tocca(page, 'Conferma')
  await expect(page.getByRole('button', { name: 'Nuova registrazione' })).toBeVisible()
})
