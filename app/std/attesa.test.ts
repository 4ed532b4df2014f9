import { expect, test } from 'vitest'
import { bloccando, bloccato, coprendo, inAttesa } from './attesa'

test.each([
  ['input is blocked', bloccando, bloccato],
  ['the loading mask stays', coprendo, inAttesa],
])('%s until the last running step has ended, even if another one fails', async (_, esegui, stato) => {
  let finisci = () => {}
  const lungo = esegui(() => new Promise<void>((risolvi) => (finisci = risolvi)))
  await expect(esegui(() => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(stato.value).toBe(true)
  finisci()
  await lungo
  expect(stato.value).toBe(false)
})
