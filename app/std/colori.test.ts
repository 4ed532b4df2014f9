import { expect, test } from 'vitest'
import { convertHex, luminosita } from './colori'

test.each([
  ['#C8C8C8', 200],
  ['000000', 0],
  ['rgb(200, 200, 200)', 200],
  ['rgb(0,0,0)', null],
  ['#1234567', null],
  ['navy', null],
  [null, null],
])('%s is as bright as %s', (colore, attesa) => {
  expect(luminosita(colore)).toBe(attesa)
})

test('green looks brighter than red, and red than blue', () => {
  const [verde, rosso, blu] = ['#00ff00', '#ff0000', '#0000ff'].map((colore) => Math.round(luminosita(colore)!))
  expect([verde, rosso, blu]).toEqual([195, 139, 86])
})

test('a colour with its opacity', () => {
  expect(convertHex('#2F5F8F', 50)).toBe('rgba(47,95,143,0.5)')
  expect(convertHex('transparent', 100)).toBe('')
})
