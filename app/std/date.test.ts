import { expect, test, vi } from 'vitest'
import { leggiData, testoData } from '@/data/date'
import { creaData, dmyIsEqual, dmyIsGreater, FormattaData, FormattaOra, sommaDataOra } from './date'

vi.stubEnv('TZ', 'Europe/Rome')

test.each([
  [undefined, 'd/m/Y', ''],
  ['domani', 'd/m/Y', ''],
  ['2021-03-04', undefined, '04/03/2021'],
  ['2021-03-04T10:15:00', 'd/m/y H:i', '04/03/21 10:15'],
  ['2021-03-04T23:30:00Z', 'd-m-Y H:i', '05-03-2021 00:30'],
  ['2024-05-15', 'D d M Y', 'Mer 15 Mag 2024'],
  [new Date(2024, 4, 6), 'l d F Y', 'Lunedi 06 Maggio 2024'],
  [new Date(2024, 6, 1, 8, 5, 9), 'c', '2024-07-01T08:05:09+02:00'],
])('FormattaData of %s with %s: %s', (valore, formato, atteso) => {
  expect(FormattaData(valore, formato)).toBe(atteso)
})

test.each([
  [null, ''],
  ['1899-12-31T00:00:00', '24:00'],
  ['1899-12-31T00:30:00', '00:30'],
  ['2021-03-04T00:00:00', '00:00'],
])('FormattaOra of %s: %s', (valore, atteso) => {
  expect(FormattaOra(valore)).toBe(atteso)
})

test('a day gets the time typed beside it, also when the clocks change', () => {
  const giorno = new Date(2024, 2, 31, 15, 40)
  expect(sommaDataOra(giorno, '08:05')).toEqual(new Date(2024, 2, 31, 8, 5))
  expect(sommaDataOra(giorno, '')).toEqual(creaData(31, 3, 2024))
  expect(giorno.getHours()).toBe(15)
})

test.each([
  ['the night that skips an hour', '2026-03-29T02:30:00', '02:30'],
  ['the night that repeats one', '2026-10-25T02:30:00', '02:30'],
  ['with fractions of a second', '2026-03-29T02:30:00.000', '02:30'],
  ['any other night', '2026-03-10T23:59:00', '23:59'],
  ['the end of a day', '2026-03-10T24:00:00', '00:00', '2026-03-11T00:00:00'],
])("the server's time is shown and sent back unchanged: %s", (_, scritta, ora, torna = scritta.slice(0, 19)) => {
  const data = leggiData(scritta)!
  expect([FormattaData(scritta, 'H:i'), FormattaData(data, 'H:i'), testoData(data)]).toEqual([ora, ora, torna])
  expect(testoData(sommaDataOra(data, ora)), 'typed again').toBe(torna)
  data.setHours(12)
  expect(testoData(data), 'another time is another text').toContain('T12:')
})

test('a time from the server is sent back unchanged, even if the device corrects its time zone in between', () => {
  vi.stubEnv('TZ', 'Europe/London')
  const data = leggiData('2026-03-10T23:30:00')
  vi.stubEnv('TZ', 'Europe/Rome')
  expect([FormattaData(data, 'd/m H:i'), testoData(data!)]).toEqual(['10/03 23:30', '2026-03-10T23:30:00'])
})

test('days are compared without their time', () => {
  const [mattina, sera, capodanno] = [new Date(2021, 11, 31, 8), new Date(2021, 11, 31, 20), new Date(2022, 0, 1)]
  expect([dmyIsEqual(mattina, sera), dmyIsEqual(sera, capodanno)]).toEqual([true, false])
  expect([dmyIsGreater(sera, mattina), dmyIsGreater(capodanno, sera), dmyIsGreater(sera, capodanno)]).toEqual([
    false,
    true,
    false,
  ])
})
