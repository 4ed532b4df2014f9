import { entra, expect, pulsante, rispondi, test } from './fixture'

test('a round that is narrowed down hides no work: a scan finds what is due, and insulin is corrected before it is sent', async ({
  page,
}) => {
  await entra(page, 'infermiera')
  await pulsante(page, 'AZIONI').click()
  await pulsante(page, 'Somministrazione Terapie').click()
  const ospite = page.getByRole('button', { name: /BRANCALEONI ELIO/ })
  const dose = (farmaco: string) => page.locator('[data-ref=Grid] li').filter({ hasText: farmaco }).first()
  const conferma = pulsante(page, 'Conferma')

  await pulsante(page, 'Filtri').click()
  // Whatever the time is, the doses of the morning are meant.
  await page.getByLabel('Turno').selectOption('Mattina')
  await page.getByLabel('Via di somministrazione').selectOption('Sottocutanea')
  await ospite.click()
  await rispondi(page, 'Rilevare glicemia')
  await expect(page.locator('[data-ref=ImgInfo]')).toContainText('Solo Sottocutanea')
  await expect(dose('RAMIPRIL')).toBeHidden()

  await dose('INSULINA').getByRole('button', { name: 'Quantità di insulina' }).click()
  const insulina = page.getByRole('dialog', { name: 'Insulina lispro' })
  const quantita = insulina.getByLabel('Quantità')
  await quantita.click()
  // Somebody reads a pack while the field has the focus.
  await page.keyboard.type('4503')
  await page.keyboard.press('Enter')
  await expect(quantita).toHaveValue('6')
  await page.keyboard.type('4')
  await expect(quantita, 'and not 64').toHaveValue('4')
  await pulsante(insulina, 'Conferma').click()
  await expect(dose('RAMIPRIL')).toContainText('Da confermare')
  await expect(dose('INSULINA')).toContainText('Q.tà: 4 UI')
  await conferma.click()
  await expect(dose('INSULINA')).toContainText('Cantù Giada (Infermiere)')
  await expect(dose('RAMIPRIL')).toBeHidden()
})

test('who may only read is told so in words', async ({ page }) => {
  await entra(page, 'lettura')
  await pulsante(page, 'AZIONI').click()
  await pulsante(page, 'Somministrazione Terapie').click()
  await page.getByRole('button', { name: /ABRAMI BRUNO/ }).click()
  await page.locator('[data-ref=Grid] li').first().getByRole('button').first().click()
  await expect(page.getByText('Videata con permessi di sola lettura')).toBeVisible()
})
