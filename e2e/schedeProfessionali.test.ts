import { entra, expect, test } from './fixture'

test('a card is read at a glance and written area by area, and leads to the scale and the care behind its topics', async ({
  page,
}) => {
  const pulsante = (nome: string) => page.getByRole('button', { name: nome, exact: true })
  const argomento = (nome: string | RegExp) => page.getByRole('article', { name: nome })
  await entra(page, 'infermiera')
  await page.getByRole('button', { name: 'Fascicolo' }).click()
  await page.getByText('ABRAMI ADELINA').click()
  await pulsante('Schede professionali').click()
  await pulsante('Scheda infermieristica').click()
  await expect(argomento('Pannolone')).toContainText('Misura: M')
  await expect(argomento('Dove mangia').getByLabel('Cena: Letto')).toBeVisible()
  await expect(argomento('Apparecchio acustico')).toBeHidden()

  await pulsante('Modifica').click()
  await pulsante('Chiudi').click()
  await expect(pulsante('Conferma')).toBeHidden()
  // Nothing is lost as long as nothing was entered, and nobody is asked.
  for (const area of ['Rischi', 'Ausili e presidi']) {
    await pulsante('Seleziona area').click()
    await pulsante(area).click()
  }
  await argomento('Apparecchio acustico').getByRole('radio', { name: 'Si' }).click()
  await argomento('Apparecchio acustico').getByLabel('Note aggiuntive').fill('Batterie il lunedì, con la figlia')
  await argomento('Pannolone').getByRole('radio', { name: 'XL' }).click()
  await page.getByLabel('Seleziona area').click()
  await pulsante('No').click()
  await pulsante('Conferma').dblclick()
  await expect(argomento('Apparecchio acustico')).toContainText('Batterie il lunedì, con la figlia')
  await expect(argomento('Pannolone')).toContainText('Misura: XL')

  await argomento(/Deambulazione/)
    .getByRole('button', { name: /collegata/ })
    .click()
  await expect(page.locator('[data-ref=LabelNomeVideata]').last()).toHaveText('Scala Conley')
  await pulsante('Indietro').click()
  await expect(argomento('Pannolone')).toContainText('Misura: XL')

  const bagni = page.getByRole('region', { name: 'Bagno assistito' }).getByRole('listitem')
  await expect(bagni).toHaveCount(1)
  await pulsante('Attività non programmata per Igiene personale').click()
  await pulsante('Bagno assistito').click()
  await expect(page.locator('[data-ref=LabelDescrUser]').last()).toContainText('ABRAMI ADELINA')
  await page.getByRole('combobox', { name: 'Esito' }).click()
  await pulsante('Eseguito').click()
  await pulsante('Conferma').dblclick()
  await expect(bagni).toHaveCount(2)

  await argomento('Malattia infettiva').scrollIntoViewIfNeeded()
  await pulsante('Modifica').click()
  await expect(page.getByLabel('Seleziona area')).toBeInViewport()
})
