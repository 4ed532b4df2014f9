import { reactive } from 'vue'
import { expect, test } from 'vitest'
import { cambiato } from './differenze'

const alle = (secondi: number, ms = 0) => new Date(2024, 0, 1, 10, 0, secondi, ms)
const riga = { id: 1, dose: '5', note: null }

test.each([
  ['empty text and null', '', null, false],
  ['null and a missing value', null, undefined, false],
  ['a number and its text', 1, '1', false],
  ['zero and empty', 0, '', true],
  ['two moments of one second', alle(1), alle(1, 900), false],
  ['two seconds', alle(1), alle(2), true],
  ['a date and none', alle(1), null, true],
  ['equal lists', [1, '', 2], ['1', null, 2], false],
  ['a list that lost its last value', [1, 2], [1], true],
  ['a list that lost its only value', [1], [], true],
  ['a list that gained a value', [1], [1, 2], true],
  ['equal rows', [riga], [{ id: 1, dose: 5, note: '' }], false],
  ['a changed row', [riga], [{ ...riga, dose: '6' }], true],
  ['a row with a note that it did not have', [{ id: 1 }], [{ id: 1, note: 'vomito' }], true],
  ['a date within a row', [{ il: alle(1) }], [{ il: alle(2) }], true],
  ['a removed row', [riga, riga], [riga], true],
  ['two files', new File(['a'], 'a.png'), new File(['b'], 'a.png'), true],
])('%s', (_, prima, dopo, atteso) => {
  expect(cambiato({ campo: prima }, reactive({ campo: dopo }))).toBe(atteso)
})

test('without a snapshot, or for a field that is missing in it, nothing has changed', () => {
  expect(cambiato(null, { a: 1 })).toBe(false)
  expect(cambiato({ a: 1 }, { a: 1, b: 2 })).toBe(false)
})
