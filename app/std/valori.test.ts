import { expect, test } from 'vitest'
import { zelValidId } from './valori'

test.each([
  [0, true],
  ['12', true],
  [-9999, false],
  ['', false],
  [null, false],
  ['nuovo', false],
])('the id %s is valid: %s', (id, atteso) => {
  expect(zelValidId(id)).toBe(atteso)
})
