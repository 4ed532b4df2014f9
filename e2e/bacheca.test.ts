import type { Locator } from '@playwright/test'
import { entra, expect, test } from './fixture'

test('a nurse reads a note on the board, opens the card behind it, and finds there what she has changed', async ({ page }) => {
  const pulsante = (nome: string) => page.getByRole('button', { name: nome, exact: true })
  await entra(page, 'infermiera')
  await page.getByRole('tab', { name: 'Schede professionali' }).click()
  await pulsante('Filtri').click()
  await page.getByLabel('Sede').selectOption('Villa Bosco Chiaro')
  await page.getByRole('checkbox', { name: 'Scheda sociale' }).click()
  await page.getByRole('checkbox', { name: 'Scheda educativa' }).click()
  await page.getByRole('checkbox', { name: 'Apparecchio acustico' }).click()
  await page.getByRole('checkbox', { name: 'Occhiali' }).click()
  await pulsante('Applica').click()

  const adelina = page.getByRole('listitem', { name: 'ABRAMI ADELINA', exact: true })
  await expect(adelina).toHaveText('SINO')
  // Names and answers are two lists: one beside the other, or they are somebody else's.
  const alto = async (cosa: Locator) => Math.round((await cosa.boundingBox())!.y)
  expect(await alto(adelina)).toBe(await alto(pulsante('ABRAMI ADELINA')))
  await adelina.getByRole('button', { name: 'Note' }).click()
  await expect(page.getByRole('dialog')).toContainText('Da lettura, nel primo cassetto')
  await pulsante('Chiudi').click()

  await pulsante('ABRAMI ADELINA').click()
  await pulsante('Scheda infermieristica').click()
  await pulsante('Modifica').click()
  await pulsante('Ausili e presidi').click()
  await page.getByRole('radiogroup', { name: 'Apparecchio acustico' }).getByRole('radio', { name: 'Si' }).click()
  await pulsante('Conferma').click()
  await pulsante('Modifica').waitFor()
  await pulsante('Indietro').click()
  await expect(adelina).toHaveText('SISI')
})
