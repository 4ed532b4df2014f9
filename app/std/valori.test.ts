import { expect, test } from 'vitest'
import { convertiBool, zelValidId } from './valori'

test('yes and no become the texts of the server; nothing else changes', () => {
  expect(convertiBool({ me: true, avanzate: false, uno: 1, nulla: null })).toEqual({
    me: 'T',
    avanzate: 'F',
    uno: 1,
    nulla: null,
  })
})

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
