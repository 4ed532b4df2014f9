import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

async function accedi(page: Page, utente: string, password = 'demo') {
  await page.getByLabel('Username').fill(utente)
  await page.getByLabel('Password').fill(password)
  await page.keyboard.press('Enter')
}

test('a nurse mistypes her password, signs in again and chooses where to work', async ({ page }) => {
  await page.goto('/')
  await accedi(page, 'infermiera', 'sbagliata')
  await expect(page.getByRole('dialog')).toContainText('Nome utente o password non corretti')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Password')).toHaveValue('')
  await expect(page.getByLabel('Username')).toHaveValue('infermiera')

  await page.getByLabel('Password').fill('demo')
  await page.getByRole('button', { name: 'Login' }).click()
  await page.getByLabel('Organizzazione').selectOption('Servizi diurni e di sollievo')
  await page.getByRole('button', { name: 'Entra' }).click()
  await page.getByLabel('Tipologia').selectOption('Ricoveri di sollievo')
  await page.getByLabel('Riabilitazione').uncheck()
  const reparti = page.waitForRequest('**/selectRepartoQim?sedeRep=')
  await page.getByRole('button', { name: 'Entra' }).click()
  await reparti
  await expect(page.locator('[data-ref=MainContainer]')).toBeVisible()

  await page.reload()
  await expect(page.getByLabel('Username')).toBeFocused()
})

test('a password that is due is changed before anything else', async ({ page }) => {
  await page.goto('/')
  await accedi(page, 'scaduta')
  await page.getByLabel('Nuova password').fill('girasole-25')
  await page.getByLabel('Conferma password').fill('girasole-52')
  await page.getByRole('button', { name: 'Conferma' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.getByLabel('Conferma password').fill('girasole-25')
  await page.getByRole('button', { name: 'Conferma' }).click()
  await expect(page.locator('[data-ref=MainContainer]')).toBeVisible()
})

test('another program hands its user over in the address, which is not left to be seen', async ({ page }) => {
  await page.goto(`/?loginParams=${['oss', 'demo', 20].join('&')}`)
  await expect(page.locator('[data-ref=MainContainer]')).toBeVisible()
  expect(page.url()).toMatch(/\/zel\/login\.html$/)
})
