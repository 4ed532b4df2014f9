import { expect, test } from 'vitest'
import { bloccando, bloccato, coprendo, inAttesa } from './attesa'

test.each([
  ['input is refused', bloccando, bloccato],
  ['the mask stays', coprendo, inAttesa],
])('%s until the last of the steps under way has ended, also by a failure', async (_, esegui, stato) => {
  let finisci = () => {}
  const lungo = esegui(() => new Promise<void>((risolvi) => (finisci = risolvi)))
  await expect(esegui(() => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(stato.value).toBe(true)
  finisci()
  await lungo
  expect(stato.value).toBe(false)
})
