import { apriOspite, expect, pulsante, test } from './fixture'

test('a pathology is found down the classification and saved with its exemption, a new problem with a single tap', async ({
  page,
}) => {
  await apriOspite(page, 'infermiera', 'ABRAMI BRUNO', 'Anamnesi Patologica')

  const pagina = page.getByRole('main')
  const finestra = page.getByRole('dialog')
  await pulsante(pagina, 'Nuova registrazione').click()
  await page.getByRole('combobox', { name: 'Patologia' }).first().click()
  await pulsante(finestra, 'Mostra struttura').click()
  await pulsante(finestra, 'Sottogruppi di Malattie del sistema nervoso e degli organi di senso').click()
  await pulsante(finestra, 'Sottogruppi di Malattia di Parkinson').click()
  await pulsante(finestra, 'Paralisi agitante').click()
  await expect(page.getByRole('textbox', { name: 'Descrizione libera' })).toHaveValue('Paralisi agitante')
  await page.getByRole('radio', { name: 'Cronico' }).click()
  await pulsante(pagina, 'Conferma').dblclick()
  await finestra.getByText('Morbo di Parkinson').click()
  await pulsante(finestra, 'Conferma').dblclick()

  const riga = page.getByRole('listitem').filter({ hasText: 'Paralisi agitante' })
  await expect(riga).toHaveCount(1)
  await expect(riga).toContainText('332.0')
  await riga.getByRole('button').first().click()
  await expect(finestra).toContainText('332.0 - Paralisi agitante')
  await pulsante(finestra, 'Indietro').click()

  await pulsante(pagina, 'Nuova registrazione').click()
  await page.getByRole('tab', { name: 'Problema' }).click()
  await page.getByRole('combobox', { name: 'Problema' }).pressSequentially('Russa')
  await pulsante(pagina, 'Conferma').click()
  await pulsante(finestra, 'Si').click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Russa' })).toHaveCount(1)
})

test('a diagnosis is confirmed from that of the admission, with another main one', async ({ page }) => {
  await apriOspite(page, 'infermiera', 'ABRAMI BRUNO', 'Diagnosi accertata')

  await page.getByRole('button', { name: 'Nuova registrazione' }).click()
  await expect(page.getByLabel("Diagnosi d'ingresso")).toHaveValue(/femore/)
  await page.getByRole('button', { name: 'Aggiungi diagnosi' }).click()
  await page.getByRole('dialog').getByLabel('Codice').fill('285')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /285\.9/ })
    .click()
  const anemia = page.getByRole('listitem').filter({ hasText: 'Anemia' }).getByRole('checkbox')
  await anemia.click()
  await page.getByRole('button', { name: 'Conferma' }).dblclick()
  await expect(page.getByRole('button', { name: 'Nuova registrazione' })).toBeVisible()
  await expect(anemia).toBeChecked()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1)
  await expect(anemia).toBeDisabled()
})
