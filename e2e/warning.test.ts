import { dataVista, entra, expect, pulsante, test } from './fixture'

test('a nurse looks through the warnings of a ward, notes what was done, and opens where a value comes from', async ({
  page,
}) => {
  await entra(page, 'infermiera')
  await page.getByRole('tab', { name: 'Warning' }).click()
  await expect(page.locator('[data-ref=numWarnings]')).toHaveText(/^[1-9]\d*$/)
  await pulsante(page, 'Vedi tutti i warning').click()

  await page.getByLabel('Sede').selectOption('Villa Bosco Chiaro')
  await page.getByLabel('Reparto').selectOption('Nucleo Girasole')
  await pulsante(page, 'Applica filtri').click()

  const provvedimento = page.getByRole('button', { name: /^Provvedimenti: / }).first()
  await provvedimento.click()
  await pulsante(page, 'Nuovo').click()
  await dataVista(page)
  await page.getByLabel('Descrizione').selectOption('Avvisato il medico')
  await pulsante(page, 'Salva').click()
  await expect(page.getByRole('dialog', { name: /^Provvedimenti/ })).toContainText('Compilatore: Cantù Giada (Infermiere)')
  await page.locator('[data-ref=closeProvv]').click()
  await expect(provvedimento).toContainText('Avvisato il medico')

  await pulsante(page, 'Giorno precedente').click()
  const primo = page.locator('[data-ref=listaWarning] section').first()
  await expect(primo).toContainText('ABRAMI ADELINA')
  await primo.locator('.valore > button').first().click()
  await expect(page.getByRole('tab', { name: 'Parametri Vitali' })).toBeVisible()
  // The board has buttons of the same names until it has slid away.
  await expect(page.locator('[data-ref=listaWarning]')).toBeHidden()
  await expect(page.locator('[data-ref=LabelOspite]:visible')).toHaveText('ABRAMI ADELINA')
  await pulsante(page, 'Indietro').click()
  await expect(primo).toBeVisible()
})
