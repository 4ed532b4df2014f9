import { expect, test } from 'vitest'
import { leggiData } from '@/data/date'
import { FormattaData } from './date'
import { messaggi } from './messaggi'
import { getExpirationDate, showBoxMessageAgenda, testoScadenza } from './scadenza'

const validita = (numero: number, tipo: string) => ({ numero, tipo, descFreq: `${numero} <${tipo}>` })

test.each([
  ['2023-02-28', 1, 'G', '01/03/2023'],
  ['2024-03-30T23:30:00', 2, 'S', '13/04/2024'],
  ['2024-01-31', 1, 'M', '02/03/2024'],
  ['2023-01-31', 1, 'M', '03/03/2023'],
  ['2023-11-15', 3, 'M', '15/02/2024'],
  ['2023-11-15', 3, 'X', ''],
])('the expiry of %s with %i %s: %s', (data, numero, tipo, attesa) => {
  const scadenza = getExpirationDate(leggiData(data), validita(numero, tipo))
  expect(FormattaData(scadenza, 'd/m/Y')).toBe(attesa)
  expect(scadenza?.getHours() ?? 0).toBe(0)
})

test('the text about an expiry', () => {
  const data = new Date(2024, 0, 1)
  expect(testoScadenza(null, validita(1, 'G'))).toBe('NESSUNA_FREQUENZA_INSERITA')
  expect(testoScadenza(data, null)).toBe('NESSUNA_FREQUENZA_INSERITA')
  expect(testoScadenza(data, validita(1, 'G'))).toBe('SCADENZA_PREVISTA 02/01/2024')
  expect(testoScadenza(data, validita(1, 'G'), validita(2, 'M'))).toBe('SCADENZA_PREVISTA 02/01/2024<br>VALIDITA 2 &lt;M&gt;')
})

test('adding to the agenda and removing from it have their own notices, before and after the save', () => {
  for (const quando of ['ora', 'conIlSalvataggio'] as const)
    for (const dentro of [true, false]) showBoxMessageAgenda(dentro, quando)
  expect(messaggi.avvisi.map(({ righe }) => righe[0]?.testo)).toEqual([
    'Il dato è stato inserito in agenda',
    "Il dato è stato eliminato dall'agenda",
    'Il dato verrà inserito in agenda',
    'Il dato <b>Non</b> verrà inserito in agenda',
  ])
})
