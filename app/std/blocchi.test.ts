import { beforeEach, expect, test, vi } from 'vitest'
import type { Operatore } from '@/data/ZEL'
import {
  checkChiusuraSanitaria,
  puoAnnullare,
  puoConvalidare,
  qimGetBlocchi,
  qimGetWarningHours,
  qimHasBloccoModifica,
} from './blocchi'

const blocco = (valore: string) => [{ codice: 1, valore, extra: 'perché' }]

const avviso = vi.fn()
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(avviso.mockClear()))

test.each([
  ['S', 'WR', '', false],
  ['A', 'DEL', 'perché', true],
  ['P', 'SOME', 'perché', true],
  ['C', 'LOCK', 'perché', true],
  ['M', 'LOCK', 'perché', true],
  ['L', 'LOCK', 'perché', true],
])('lock value %s: %s', (valore, tipo, extra, bloccata) => {
  expect(qimGetBlocchi(blocco(valore))).toEqual({ tipo, valore, extra })
  expect(qimHasBloccoModifica(blocco(valore))).toBe(bloccata)
  expect(avviso).not.toHaveBeenCalled()
})

test.each([
  ['missing', undefined, undefined],
  ['empty', [], undefined],
  ['of an invalid element', [{ codice: -1, valore: 'S' }], undefined],
  ['unknown', blocco('Z'), 'SCONOSCIUTO'],
])('a lock state %s locks the registration, and is reported to developers', (_, tipoBlocco, tipo) => {
  expect(qimGetBlocchi(tipoBlocco)?.tipo).toBe(tipo)
  expect(avviso).toHaveBeenCalledOnce()
  expect(qimHasBloccoModifica(tipoBlocco)).toBe(true)
})

test('warning hours are found in any element of the lock state', () => {
  const ore = { codice: 2, valore: 'XW', extra: '12 ore' }
  expect(qimGetWarningHours([{ codice: 1 }, ...blocco('S'), ore])).toBe(ore)
  expect(qimGetWarningHours(blocco('S'))).toBeUndefined()
})

test('a closed health record can only be read', () => {
  const chiusa = (['S', 'L', 'N'] as const).map((permesso) => checkChiusuraSanitaria(permesso, '2024-01-01T00:00:00'))
  expect([...chiusa, checkChiusuraSanitaria('S', null)]).toEqual(['L', 'L', 'N', 'S'])
})

const io = { id: 7, compilatore: 70 } as Operatore

test.each([
  ['my own', 'S', 7, [], true],
  ["somebody else's", 'S', 8, [], false],
  ["somebody else's, opened to me", 'S', 8, [9, 7], true],
  ['my own, opened to others only', 'S', 7, [9], false],
  ['my own, annulled', 'A', 7, [], false],
])('annulling a registration that is %s', (_, valore, compilatore, permessiAnnulla, atteso) => {
  expect(puoAnnullare({ tipoBlocco: blocco(valore), compilatore, permessiAnnulla }, io)).toBe(atteso)
})

test.each([
  ['S', 7, true],
  ['S', 70, false],
  ['A', 7, false],
  ['M', 7, false],
])('validating a registration with lock value %s and author %i: %s', (valore, compilatore, atteso) => {
  expect(puoConvalidare({ tipoBlocco: blocco(valore), compilatore }, io)).toBe(atteso)
})
