import type { Page } from '@playwright/test'
import { entra, expect, test } from './fixture'

const pulsante = (page: Page, nome: string) => page.getByRole('button', { name: nome, exact: true })

async function apri(page: Page, videata: string) {
  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Fascicolo' }).click()
  await page.getByText('ABRAMI ADELINA').click()
  await pulsante(page, videata).click()
}

test('a life is told in notes, each under what it is about, until its writer takes one back', async ({ page }) => {
  await apri(page, 'Scheda Biografica')
  await pulsante(page, 'Nuova registrazione').click()
  await page.getByLabel('Lavoro').fill('Postina,\nsempre in bicicletta')
  await page.getByLabel('Persone importanti').fill('Don Carlo')
  await pulsante(page, 'SALVA').dblclick()
  const postina = page.getByRole('listitem').filter({ hasText: 'Postina' })
  await expect(postina).toHaveCount(1)
  await expect(page.getByRole('listitem').filter({ hasText: 'Don Carlo' })).toHaveCount(1)

  await postina.getByRole('button', { name: /Postina/ }).click()
  await expect(page.getByRole('dialog', { name: 'Nota' })).toContainText('sempre in bicicletta')
  await pulsante(page, 'Chiudi').click()

  await postina.getByLabel('Azioni').click()
  await page.getByRole('dialog').getByText('Inserisci una nuova nota').click()
  await expect(page.getByLabel('Lavoro')).toBeVisible()
  await expect(page.getByLabel('Persone importanti')).toBeHidden()
  await pulsante(page, 'Esci').click()

  await postina.getByLabel('Azioni').click()
  await page.getByRole('dialog').getByText('Annulla registrazione').click()
  await pulsante(page, 'Si').click()
  await expect(postina).toHaveCount(0)
  await pulsante(page, 'Filtro').click()
  await page.getByText('Visualizza storico').click()
  await pulsante(page, 'Cerca').click()
  await expect(postina).toHaveCount(1)
})
