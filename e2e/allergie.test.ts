import { apriOspite, expect, pulsante, test } from './fixture'

test('a new allergy is shown in the therapy round', async ({ page }) => {
  await apriOspite(page, 'infermiera', 'ABRAMI BRUNO', /^Allergie/)
  await expect(page.getByText('Nessuna allergia nota').first()).toBeVisible()

  await pulsante(page, 'Nuova registrazione').click()
  await page.getByRole('radio', { name: 'Allergia' }).click()
  await page.getByRole('radio', { name: 'Gruppo ATC' }).click()
  await pulsante(page, 'Seleziona Gruppo ATC').click()
  await page.getByLabel('Cerca per nome').fill('macrol')
  await page.getByRole('button', { name: /^J01F/ }).click()
  await page.getByLabel('Manifestazioni').fill('Orticaria')
  await pulsante(page, 'Conferma').dblclick()
  const macrolidi = page.getByRole('button', { name: /^Macrolidi/ })
  await expect(macrolidi).toHaveCount(1)

  await pulsante(page, 'Torna al menu').click()
  await pulsante(page, 'Home').click()
  await pulsante(page, 'AZIONI').click()
  await page.getByRole('button', { name: 'Somministrazione Terapie' }).click()
  await page.getByRole('button', { name: /ABRAMI BRUNO/ }).click()
  await page.getByRole('button', { name: /^Allergie: Macrolidi/ }).click()
  await expect(page.getByRole('dialog', { name: 'Allergie' })).toContainText('Gruppo ATC')
})
