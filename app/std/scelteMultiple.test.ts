import { expect, test } from 'vitest'
import { leggiScelte, scriviScelte, type Forma } from './scelteMultiple'

test.each<[Forma, string]>([
  [';1;;3;', ';4;;T;;12;'],
  [';1;3;', ';4;T;12;'],
  ['1;3;', '4;T;12;'],
  [',1,,3,', ',4,,T,,12,'],
  ['1,3,', '4,T,12,'],
])('choices are written and read in the form %s', (forma, testo) => {
  expect(scriviScelte([4, 'T', 12], forma)).toBe(testo)
  expect(leggiScelte(testo)).toEqual(['4', 'T', '12'])
  expect(scriviScelte([], forma)).toBe('')
})

test.each([
  [null, []],
  ['', []],
  [';', []],
  ['5', ['5']],
  ['3;5', ['3', '5']],
  [';3,0;;3,12;', ['3,0', '3,12']],
])('reading %s', (testo, atteso) => {
  expect(leggiScelte(testo)).toEqual(atteso)
})
