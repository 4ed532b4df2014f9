import { apriOspite, entra, expect, giorno, pulsante, test } from './fixture'

test('an assessment that was added to the agenda is listed there, and an entry shows its residents', async ({ page }) => {
  await apriOspite(page, 'infermiera', 'ABRAMI BRUNO', 'Schede di valutazione', 'Tinetti')
  await pulsante(page, 'Altre azioni').click()
  await pulsante(page, 'In agenda').click()
  await expect(page.getByText('Il dato è stato inserito in agenda')).toBeVisible()

  await entra(page, 'infermiera')
  await page.getByRole('tab', { name: 'Agenda' }).click()
  const eventi = page.getByRole('listitem')
  await expect(eventi.filter({ hasText: 'Bagno assistito' }).first()).toBeVisible()
  await pulsante(page, 'Filtri').click()
  await page.getByLabel('Al', { exact: true }).fill(giorno(183))
  await page.getByRole('checkbox', { name: 'Attività pianificate' }).click()
  await pulsante(page, 'Applica').click()
  await expect(eventi.filter({ hasText: 'Bagno assistito' })).toHaveCount(0)

  await page.getByRole('button', { name: /Giorni precedenti.*Scadute: 3/ }).click()
  await eventi.filter({ hasText: 'Conley' }).getByRole('button').click()
  await expect(eventi.filter({ hasText: 'ABRAMI BRUNO' }).first()).toContainText('Scala Conley')
  await eventi.last().scrollIntoViewIfNeeded()
  await expect(eventi.filter({ hasText: 'Tinetti' }).last()).toContainText('ABRAMI BRUNO')
})
