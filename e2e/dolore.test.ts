import type { Page } from '@playwright/test'
import { entra, expect, test } from './fixture'

async function apriScala(page: Page, nome: string) {
  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Fascicolo' }).click()
  await page.getByText('ABRAMI ADELINA').click()
  await page.getByRole('button', { name: 'Schede di valutazione' }).click()
  await page.getByRole('button', { name: nome, exact: true }).click()
  await expect(page.getByText(/^Compilatore:/)).toBeVisible()
}
const pulsante = (page: Page, nome: string) => page.getByRole('button', { name: nome, exact: true })

test('the place that hurts is marked on the body with a finger, found there again, and taken away from the keyboard', async ({
  page,
}) => {
  await apriScala(page, 'Noppain')
  const corpo = page.getByRole('application', { name: 'Corpo' })
  await pulsante(page, 'Nuova registrazione').click()
  await expect(corpo).toHaveAccessibleName('Corpo')
  await corpo.scrollIntoViewIfNeeded()
  await corpo.click({ position: { x: 90, y: 150 } })
  await page.getByRole('dialog').getByRole('button', { name: 'Dolore' }).click()
  await pulsante(page, 'Conferma').click()
  await expect(page.locator('[data-ref=TotTest]')).toHaveText('0/50')

  await expect(corpo).toHaveAccessibleName('Corpo, Dolore')
  const [figura, segno] = [(await corpo.boundingBox())!, (await corpo.locator('.segno').boundingBox())!]
  expect(Math.abs(segno.x + segno.width / 2 - figura.x - 90)).toBeLessThan(2)
  expect(Math.abs(segno.y + segno.height / 2 - figura.y - 150)).toBeLessThan(2)

  await corpo.focus()
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Elimina' }).click()
  await pulsante(page, 'Conferma').click()
  await expect(corpo).toHaveAccessibleName('Corpo')
})
