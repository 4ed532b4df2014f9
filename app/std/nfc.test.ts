import { expect, test, vi } from 'vitest'
import { bytesToHexString, registra, smistaTag } from './nfc'

test.each([
  ['seven bytes, one signed: the first four', [4, -90, 18, 52, 1, 2, 3], '3412A604'],
  ['four bytes keep their zeros', [1, 2, 3, 4], '04030201'],
  ['a short id', [0xab, 0xcd], 'CDAB'],
])('wristband text: %s', (_, id, testo) => {
  expect(bytesToHexString(id)).toBe(testo)
})

test('wristbands go to the last screen that has registered, and after its end to the one before it', () => {
  const [menu, terapie, dettaglio] = [{ scanNfc: vi.fn() }, { scanNfc: vi.fn() }, { scanNfc: vi.fn() }]
  const chiudiMenu = registra(menu)
  const chiudiTerapie = registra(terapie)
  const chiudiDettaglio = registra(dettaglio)
  smistaTag([1, 2, 3, 4])
  chiudiMenu()
  chiudiDettaglio()
  smistaTag([5, 6, 7, 8])
  chiudiTerapie()
  smistaTag([9, 9, 9, 9])
  const letti = [menu, terapie, dettaglio].map(({ scanNfc }) => scanNfc.mock.calls.flat())
  expect(letti).toEqual([[], ['08070605'], ['04030201']])
})
