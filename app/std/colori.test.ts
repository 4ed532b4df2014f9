import { expect, test } from 'vitest'
import { convertHex, luminosita, nomeColore } from './colori'

test.each([
  ['#C8C8C8', 200],
  ['000000', 0],
  ['rgb(200, 200, 200)', 200],
  ['rgb(0,0,0)', null],
  ['#1234567', null],
  ['navy', null],
  [null, null],
])('the brightness of %s: %s', (colore, attesa) => {
  expect(luminosita(colore)).toBe(attesa)
})

test('green is brighter than red, and red brighter than blue', () => {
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
