import { expect, test, vi } from 'vitest'
import { leggiData, testoData } from '@/data/date'
import { apriVideata } from '@prove/schermo'
import { SomministrazioneTerapieController } from './SomministrazioneTerapieController'
import { finestra, iniziatoIeri, momento, turnoCorrente } from './Turno'

const turno = (id: number, inizio: string, fine: string) => ({
  id,
  descrizione: '',
  dataInizio: `1900-01-01T${inizio}:00`,
  dataFine: `1900-01-01T${fine}:00`,
})
const MATTINA = turno(1, '06:00', '14:00')
const LUNGO = turno(2, '08:00', '20:00')
const NOTTE = turno(3, '22:00', '06:00')
const GIORNO = new Date('2026-03-10T00:00:00')
const alle = (ora: string) => new Date(`2026-03-10T${ora}:00`)

test.each([
  ['the whole day', undefined, '2026-03-10T00:00:00', '2026-03-10T23:59:59'],
  ['a shift of the day', MATTINA, '2026-03-10T06:00:00', '2026-03-10T14:00:00'],
  ['a night shift ends on the next day', NOTTE, '2026-03-10T22:00:00', '2026-03-11T06:00:00'],
])('the period shown: %s', (_, scelto, dal, al) => {
  const { dataInizio, dataFine } = finestra(GIORNO, scelto)
  expect([testoData(dataInizio), testoData(dataFine)]).toEqual([dal, al])
})

test.each([
  ['07:00', MATTINA],
  ['06:00', undefined],
  ['09:00', LUNGO],
  ['23:00', NOTTE],
  ['02:00', NOTTE],
  ['21:00', undefined],
])('the current shift at %s', (ora, atteso) => {
  expect(turnoCorrente([NOTTE, MATTINA, LUNGO], alle(ora))).toBe(atteso)
})

test('after midnight a night shift belongs to the day before, and each of its doses keeps its own day', () => {
  expect([alle('02:00'), alle('23:00')].map((ora) => iniziatoIeri(NOTTE, GIORNO, ora))).toEqual([true, false])
  const dosi = ['22:30', '05:00', '21:45', '06:10'].map((ora) =>
    testoData(momento(GIORNO, new Date(`1999-01-01T${ora}:00`), NOTTE)),
  )
  expect(dosi).toEqual(['10T22:30', '11T05:00', '10T21:45', '11T06:10'].map((ora) => `2026-03-${ora}:00`))
})

test('in the night that skips an hour a dose keeps its time', () => {
  const dovuta = leggiData('2026-03-29T02:30:00')!
  const momenti = [undefined, NOTTE].map((turno) => testoData(momento(new Date(2026, 2, turno ? 28 : 29), dovuta, turno)))
  expect(momenti).toEqual(['2026-03-29T02:30:00', '2026-03-29T02:30:00'])
})

test("after a night shift the next shift is today's, and a screen left open moves on to the next night", async () => {
  const { schermo, vista } = await apriVideata(SomministrazioneTerapieController)
  const { periodo } = schermo
  await vi.waitFor(() => expect(periodo.turni).toHaveLength(3))
  const dal = (turno: string) => {
    periodo.cambiaFiltro('turno', periodo.turni.find(({ descrizione }) => descrizione === turno)!.id)
    return testoData(periodo.finestra.dataInizio)
  }
  vi.setSystemTime(new Date('2026-03-10T05:50:00'))
  expect([dal('Notte'), dal('Mattina'), dal('Notte')]).toEqual([
    '2026-03-09T22:00:00',
    '2026-03-10T06:00:00',
    '2026-03-09T22:00:00',
  ])
  const notti = ['2026-03-10T06:20:00', '2026-03-10T22:15:00', '2026-03-11T02:00:00', '2026-03-12T02:00:00'].map((ora) => {
    vi.setSystemTime(new Date(ora))
    document.dispatchEvent(new Event('visibilitychange'))
    return testoData(periodo.finestra.dataInizio)
  })
  expect(notti).toEqual(['09', '10', '10', '11'].map((giorno) => `2026-03-${giorno}T22:00:00`))
  vista.unmount()
})
