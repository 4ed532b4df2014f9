import type { Page } from '@playwright/test'
import { entra, expect, test } from './fixture'

const pulsante = (page: Page, nome: string) => page.getByRole('button', { name: nome, exact: true })
const casella = (page: Page, nome: string) => page.getByRole('checkbox', { name: nome })
const rispondi = (page: Page, testo: string | RegExp, risposta = 'OK') =>
  page.getByRole('dialog').filter({ hasText: testo }).getByRole('button', { name: risposta, exact: true }).click()
const giorno = (page: Page, scarto: number) =>
  page.evaluate((giorni) => new Date(Date.now() + giorni * 86_400_000).toLocaleDateString('sv'), scarto)

test('a restraint is prescribed, followed, and revised', async ({ page }) => {
  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Fascicolo' }).click()
  await page.getByText('ABRAMI ADELINA').click()
  await pulsante(page, 'Contenzioni').click()
  await pulsante(page, 'Nuova registrazione').click()

  // Without consent there has to be a ground; with it, its documents.
  const consenso = page.locator('[data-ref=consenso]')
  await consenso.getByRole('radio', { name: 'No' }).click()
  await page.getByRole('radio', { name: 'Stato di necessità' }).click()
  await consenso.getByRole('radio', { name: 'Si' }).click()
  await expect(pulsante(page, 'Allegati')).toBeDisabled()

  await page.getByRole('radiogroup', { name: 'Utente' }).getByRole('radio', { name: 'No' }).click()
  await page.getByLabel('Perché').fill('Non comprende')
  await pulsante(page, 'Conferma').click()
  await rispondi(page, /'Motivo della contenzione'.*'Mezzi di contenzione'/s)
  await casella(page, 'Rischio di caduta').click()
  await casella(page, 'Spondine a letto').click()
  await page.getByLabel('Medico prescrittore').selectOption('Ravagnani Ettore')
  await page.getByLabel('Inizio', { exact: true }).fill(await giorno(page, -10))

  await pulsante(page, 'Aggiungi fascia').click()
  const fascia = page.getByRole('dialog', { name: 'Fascia oraria' })
  await fascia.getByLabel('Dalle').fill('22:00')
  await fascia.getByLabel('Alle', { exact: true }).fill('06:00')
  await pulsante(page, 'SALVA').click()
  const fasce = page.locator('[data-ref=GridFasceOrarie]').getByRole('listitem')
  await expect(fasce).toContainText(['22:00'])

  await page.locator('[data-ref=nrevisioni]').fill('30')
  const revisione = page.locator('[data-ref=DataRevisione]')
  const [anno, mese, di] = (await giorno(page, 20)).split('-')
  await expect(revisione).toHaveText(`Revisione il: ${di}/${mese}/${anno}`)
  await pulsante(page, 'Conferma').click()
  await expect(pulsante(page, 'Allegati')).toBeEnabled()

  await fasce.getByRole('button', { name: /Dalle/ }).click()
  await fascia.getByLabel('Alle', { exact: true }).fill('07:00')
  await pulsante(page, 'SALVA').click()
  await pulsante(page, 'Conferma').click()
  await expect(pulsante(page, 'Nuova registrazione')).toBeVisible()

  await page.getByRole('tab', { name: 'Note' }).click()
  await pulsante(page, 'Nuova nota').click()
  await page.getByLabel('Osservazioni').fill('Dorme tranquilla')
  await pulsante(page, 'SALVA').click()
  await expect(page.getByRole('listitem')).toContainText(['Dorme tranquilla'])
  await page.getByRole('tab', { name: 'Contenzioni' }).click()

  await pulsante(page, 'Altre azioni').click()
  await pulsante(page, 'Revisiona').click()
  await rispondi(page, 'va a chiudere alla data di ieri', 'Si')
  await expect(page.getByLabel('Inizio', { exact: true })).toHaveValue(await giorno(page, 0))
  await expect(fasce).toContainText(['Dalle 22:00 alle 07:00'])
  await pulsante(page, 'Ripristina').click()
  await rispondi(page, 'Uscire senza salvarla?', 'No')
  await casella(page, 'Cintura pelvica in carrozzina').click()
  await pulsante(page, 'Conferma').click()
  await expect(pulsante(page, 'Nuova registrazione')).toBeVisible()
  await expect(casella(page, 'Cintura pelvica in carrozzina')).toBeChecked()

  await pulsante(page, 'Registrazione precedente').click()
  await expect(page.getByText(/Chiuso il: .*da: Cantù Giada/s)).toBeVisible()
  await expect(casella(page, 'Cintura pelvica in carrozzina')).not.toBeChecked()
  await expect(page.getByLabel('Fine', { exact: true })).toHaveValue(await giorno(page, -1))
})
