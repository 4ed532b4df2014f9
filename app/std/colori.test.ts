import { expect, test } from 'vitest'
import { convertHex, luminosita, nomeColore, zelCalcBrightness } from './colori'

test.each([
  ['#FFFFFF', undefined, 'light'],
  ['000000', 210, 'dark'],
  ['rgb(200, 200, 200)', 210, 'dark'],
  ['rgb(200, 200, 200)', undefined, 'light'],
  ['rgb(0,0,0)', 210, false],
  ['#1234567', 210, false],
  ['navy', 210, false],
  [null, 210, false],
] as const)('%s against %s is %s', (colore, soglia, atteso) => {
  expect(zelCalcBrightness(colore, soglia)).toBe(atteso)
})

test('green looks brighter than red, and red than blue', () => {
  const [verde, rosso, blu] = ['#00ff00', '#ff0000', '#0000ff'].map((colore) => Math.round(luminosita(colore)!))
  expect([verde, rosso, blu]).toEqual([195, 139, 86])
})

test('a colour with its opacity', () => {
  expect(convertHex('#2F5F8F', 50)).toBe('rgba(47,95,143,0.5)')
  expect(convertHex('transparent', 100)).toBe('')
})

test.each([
  ['#c62828', 'Rosso'],
  ['#ff0033', 'Rosso'],
  ['#f9a825', 'Arancio'],
  ['#e6b800', 'Giallo'],
  ['#2c6e2f', 'Verde'],
  ['#2f7fc1', 'Azzurro'],
  ['rgb(0, 0, 255)', 'Blu'],
  ['#7a3e9d', 'Viola'],
  ['#ff3399', 'Rosa'],
  ['#ffffff', 'Bianco'],
  ['#808080', 'Grigio'],
  ['#000000', 'Nero'],
  ['navy', ''],
  [null, ''],
])('%s is called "%s"', (colore, nome) => {
  expect(nomeColore(colore)).toBe(nome)
})
