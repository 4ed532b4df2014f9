import { apriFascicolo, entra, expect, pulsante, rispondi, test } from './fixture'

test('a diary is written with ready-made sentences and options, and found again by them', async ({ page }) => {
  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Fascicolo' }).click()
  // This resident arrived today and has no diary entries yet.
  await page.getByLabel('Ricerca utente').fill('Righetti Silvio')
  await page.getByText('RIGHETTI SILVIO').click()
  await pulsante(page, 'Diari').click()
  await pulsante(page, 'Diario educativo').click()

  const opzioni = page.getByRole('dialog', { name: 'Opzioni diario' })
  const testo = page.getByRole('textbox', { name: 'Diario educativo' })
  await opzioni.getByRole('radio', { name: 'Pomeriggio' }).click()
  await opzioni.getByRole('checkbox', { name: 'Evento da evidenziare' }).click()
  await opzioni.getByLabel('Patologie').selectOption('Scompenso cardiaco')
  await pulsante(page, 'Avanti').click()
  await expect(testo).toBeFocused()
  await page.keyboard.type('Conosce il reparto')

  await pulsante(page, 'Descrizioni Frequenti').click()
  await page.getByText('Partecipa volentieri').click()
  await pulsante(page, 'Inserisci nel diario').click()
  await expect(testo).toHaveValue('Conosce il reparto\nPartecipa volentieri al laboratorio di cucina.\n')

  await pulsante(page, 'Conferma').click()
  await rispondi(page, 'Compilare i campi obbligatori')
  await opzioni.getByLabel('Tipologia').selectOption('Uscita')
  await pulsante(page, 'Avanti').click()
  await pulsante(page, 'Conferma').click()
  await expect(page.getByText('Compilatore: Cantù Giada (Infermiere)')).toBeVisible()
  await expect(pulsante(page, 'Nuova registrazione')).toBeVisible()

  await pulsante(page, 'Filtro').click()
  const filtro = page.getByRole('dialog', { name: 'Filtro' })
  await filtro.getByLabel('Ricerca parole chiave').fill('volentieri')
  await filtro.getByRole('checkbox', { name: 'Evento da evidenziare' }).click()
  await pulsante(page, 'Cerca').click()
  await expect(testo).toHaveValue(/^Conosce il reparto/)
  await pulsante(page, 'Opzioni diario').click()
  await expect(opzioni.getByRole('radio', { name: 'Pomeriggio' })).toBeChecked()
  await expect(opzioni.getByLabel('Patologie').locator('option:checked')).toHaveText('Scompenso cardiaco')
  await pulsante(page, 'Avanti').click()
})

test("a user who changes a colleague's diary sees whose it is", async ({ page }) => {
  await apriFascicolo(page, 'infermiera', 'Diari', 'Diario infermieristico')
  const [, collega] = /: (.*) \(/.exec(await page.getByText(/^Compilatore:/).innerText())!
  await page.getByRole('textbox', { name: 'Diario infermieristico' }).fill('Riposa')
  await expect(page.getByRole('status').filter({ hasText: 'Modifica' })).toContainText(`di ${collega} del`)
  await pulsante(page, 'Ripristina').click()
  await expect(pulsante(page, 'Nuova registrazione')).toBeVisible()
})
