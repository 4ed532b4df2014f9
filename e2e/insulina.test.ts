import { entra, expect, pulsante, rispondi, test } from './fixture'

// Not earlier: insulin that is given long before its time brings up a question.
test.use({ ora: 10 })

test('a nurse who is told that the glycaemia is missing measures it, and gives the right dose of insulin', async ({ page }) => {
  const indietro = async () => {
    await expect(pulsante(page, 'Indietro')).toHaveCount(1)
    await pulsante(page, 'Indietro').click()
  }
  const giro = async () => {
    await pulsante(page, 'Somministrazione Terapie').click()
    await page.getByRole('button', { name: 'BRANCALEONI ELIO' }).click()
  }

  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Azioni' }).click()
  await giro()
  await rispondi(page, 'Rilevare glicemia')
  await indietro()

  await pulsante(page, 'Azioni Diari Parametri').click()
  await page.getByLabel('Ricerca Funzione').fill('glic')
  await pulsante(page, 'Glicemia').click()
  await page.getByRole('button', { name: 'BRANCALEONI ELIO' }).click()
  await expect(page.getByRole('textbox', { name: 'Glicemia' })).toBeFocused()
  await page.keyboard.type('230')
  await pulsante(page, 'Conferma').click()
  await expect(page.getByText('Compilatore: Cantù Giada (Infermiere)')).toBeVisible()
  await indietro()
  await indietro()

  await giro()
  await rispondi(page, 'Ultima Glicemia Rivelata: 230')
  const dose = page.locator('[data-ref=Grid] li').filter({ hasText: 'INSULINA' }).first()
  await dose.getByRole('button', { name: 'Quantità di insulina' }).click()
  const insulina = page.getByRole('dialog', { name: 'Insulina lispro' })
  await expect(insulina).toContainText(/Glicemia: 230.*Da: Cantù Giada/s)
  await insulina.getByRole('button', { name: 'Piano Terapeutico' }).click()
  await expect(insulina.getByRole('table')).toHaveCount(4)
  await insulina.getByLabel('Quantità').fill('4')
  await insulina.getByRole('button', { name: 'Conferma' }).click()
  await expect(dose).toContainText('Q.tà: 4 UI')
  await pulsante(page, 'Conferma').click()
  await expect(dose).toContainText('Cantù Giada (Infermiere)')

  await dose.getByRole('button', { name: 'Quantità di insulina' }).click()
  await expect(insulina.getByLabel('Quantità')).not.toBeEditable()
})
