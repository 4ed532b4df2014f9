import { expect, it } from 'vitest'
import { mostra, numeroDi, premi, testoDi } from './tastierino'

const batti = (tasti: string, da = '') =>
  Array.from(tasti).reduce((testo, tasto) => premi(testo, tasto === '<' ? 'cancella' : tasto) ?? testo, da)

it.each([
  ['12345', '12.345', undefined, '', 12345],
  ['123456', '12.345', undefined, '', 12345],
  ['07', '7', undefined, '', 7],
  [',', '0', '', '00', 0],
  [',579', '0', '57', '', 0.57],
  ['12345,,6', '12.345', '6', '0', 12345.6],
  ['12345<', '1.234', undefined, '', 1234],
  [',57<<<<', '0', undefined, '', 0],
])('after the keys %s the number %s is shown, with the decimals %s', (tasti, interi, decimali, zeri, numero) => {
  const testo = batti(tasti)
  expect(mostra(testo)).toMatchObject({ interi, decimali, zeri })
  expect(numeroDi(testo)).toBe(numero)
})

it('uses smaller letters for more digits', () => {
  const corpi = ['', '1', '12', '123', '1234', '12345', '12345,6'].map((tasti) => mostra(batti(tasti)).corpo)
  expect(corpi).toEqual([50, 50, 50, 46, 45, 44, 44])
})

it('shows all decimals of a value, and the next keys are added to them', () => {
  expect(mostra(testoDi(36.5))).toMatchObject({ interi: '36', decimali: '5', zeri: '0' })
  expect(numeroDi(batti('7', testoDi(36.5)))).toBe(36.57)
  expect(numeroDi(testoDi(0.25))).toBe(0.25)
  expect(testoDi(0)).toBe('')
})
