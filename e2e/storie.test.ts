import { apriOspite, expect, nuovaRegistrazione, pulsante, test } from './fixture'

test('biographical notes are written by topic, and one is annulled by its author', async ({ page }) => {
  await apriOspite(page, 'infermiera', 'ABRAMI ADELINA', 'Scheda Biografica')
  await nuovaRegistrazione(page)
  await page.getByLabel('Lavoro').fill('Postina,\nsempre in bicicletta')
  await page.getByLabel('Persone importanti').fill('Don Carlo')
  await pulsante(page, 'Salva').dblclick()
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

test('the family history first asks whether there are any pathologies, then for the relative and the pathology', async ({
  page,
}) => {
  await apriOspite(page, 'infermiera', 'ABRAMI ADELINA', 'Anamnesi Familiare')
  await pulsante(page, 'Nuova registrazione').click()
  const assenza = page.getByRole('checkbox', { name: /^Assenza/ })
  await assenza.click()
  await page.getByRole('checkbox', { name: /^Presenza/ }).click()
  await expect(assenza).not.toBeChecked()
  await pulsante(page, 'Conferma').click()

  await page.getByLabel('Familiare').selectOption('Madre')
  await page.getByLabel('Descrizione libera').click()
  await page.getByLabel('Codice').fill('331')
  await page.getByRole('dialog').getByText('Malattia di Alzheimer').click()
  await page.getByRole('checkbox', { name: 'Deceduto' }).click()
  await page.getByLabel('Data decesso').fill('03/02/1999')
  await pulsante(page, 'Conferma').dblclick()

  const alzheimer = page.getByRole('listitem').filter({ hasText: 'Malattia di Alzheimer' })
  await expect(alzheimer).toHaveCount(1)
  await page.getByRole('button', { name: 'Madre' }).click()
  await expect(page.getByRole('dialog')).toContainText('03/02/1999')
  await pulsante(page, 'Chiudi').click()

  await alzheimer.getByLabel('Annulla registrazione').click()
  await pulsante(page, 'Si').click()
  await expect(alzheimer.getByLabel('Annulla registrazione')).toHaveCount(0)
})
