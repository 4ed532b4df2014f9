import { expect, test } from 'vitest'
import { bloccando, bloccato, fineAttesa, inAttesa, inizioAttesa } from './attesa'

test('the mask stays until every wait has ended', () => {
  const passi = [
    inizioAttesa,
    inizioAttesa,
    fineAttesa,
    fineAttesa,
    fineAttesa,
    inizioAttesa,
    inizioAttesa,
    () => fineAttesa(true),
  ]
  const visto = passi.map((passo) => {
    passo()
    return inAttesa.value
  })
  expect(visto).toEqual([true, true, true, false, false, true, true, false])
})

test('input is refused until the last of the steps under way has ended, also by a failure', async () => {
  let finisci = () => {}
  const lungo = bloccando(() => new Promise<void>((risolvi) => (finisci = risolvi)))
  await expect(bloccando(() => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(bloccato.value).toBe(true)
  finisci()
  await lungo
  expect(bloccato.value).toBe(false)
})
