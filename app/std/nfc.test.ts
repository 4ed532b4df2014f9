import { expect, test, vi } from 'vitest'
import { bytesToHexString, registra, smistaTag } from './nfc'

test.each([
  ['seven bytes, one signed: the first four', [4, -90, 18, 52, 1, 2, 3], '3412A604'],
  ['four bytes keep their zeros', [1, 2, 3, 4], '04030201'],
  ['a short id', [0xab, 0xcd], 'CDAB'],
])('wristband text: %s', (_, id, testo) => {
  expect(bytesToHexString(id)).toBe(testo)
})

test('the last screen to ask gets the wristbands, until it ends', () => {
  const [menu, terapie] = [{ scanNfc: vi.fn() }, { scanNfc: vi.fn() }]
  const chiudiMenu = registra(menu)
  const chiudiTerapie = registra(terapie)
  chiudiMenu()
  smistaTag([1, 2, 3, 4])
  expect(terapie.scanNfc).toHaveBeenCalledExactlyOnceWith('04030201')
  chiudiTerapie()
  smistaTag([1, 2, 3, 4])
  expect(terapie.scanNfc).toHaveBeenCalledOnce()
  expect(menu.scanNfc).not.toHaveBeenCalled()
})
