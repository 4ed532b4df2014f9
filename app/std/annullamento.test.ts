import { expect, test } from 'vitest'
import { annullamento, dettoAnnullato } from './annullamento'
import { soloSua } from './blocchi'

const IDA = { compilatoreNominativo: 'Sala Ida', compilatoreFigProf: 'OSS' }
const QUANDO = '2024-03-02T09:05:00'
const ANNULLATO = 'ANNULLATO DA Sala Ida (OSS) IL_GIORNO 02/03/2024 alle 09:05'

test.each([
  ['by whom and when', IDA, QUANDO, '', ANNULLATO],
  ['why', IDA, QUANDO, 'Ospite sbagliato', `${ANNULLATO}: Ospite sbagliato`],
  ['a reason that says no more', IDA, QUANDO, 'Registrazione annullata', ANNULLATO],
  ['a reason that only says who it was', IDA, QUANDO, 'Annullata da Sala Ida', ANNULLATO],
  ['who it was, where only the reason says so', null, null, 'Annullata da Sala Ida', 'Annullata da Sala Ida'],
  [
    'of two names that of the reason',
    IDA,
    QUANDO,
    'Annullata da Rota Ugo',
    'Annullata da Rota Ugo IL_GIORNO 02/03/2024 alle 09:05',
  ],
  ['a day as the server writes it', IDA, '02/03/2024', null, 'ANNULLATO DA Sala Ida (OSS) IL_GIORNO 02/03/2024'],
  ['somebody without a figure', { compilatoreNominativo: 'Sala Ida' }, null, null, 'ANNULLATO DA Sala Ida'],
])('what was annulled tells %s', (_, da, quando, perche, testo) => {
  expect(dettoAnnullato(da, quando, perche)).toBe(testo)
})

test.each([
  ['valid', { deletedData: null, tipoBlocco: [{ codice: 1, valore: 'L', extra: 'Chiusa' }] }, ''],
  ['without a lock state', {}, ''],
  [
    'annulled by its lock',
    { tipoBlocco: [{ codice: 1, valore: 'A', extra: 'Ospite sbagliato' }] },
    'ANNULLATO: Ospite sbagliato',
  ],
  // A lock that says something else is no reason.
  ['annulled by its date', { deletedData: QUANDO, tipoBlocco: [{ codice: 1, valore: 'L', extra: 'Chiusa' }] }, /alle 09:05$/],
])('of an entry that is %s', (_, voce, testo) => {
  expect(annullamento(voce)).toMatch(testo || /^$/)
})

test('a registration that others may annul as well says of nobody that they did', () => {
  const possono = (...permessiAnnulla: number[]) => soloSua({ compilatore: 7, permessiAnnulla })
  expect([possono(), possono(7), possono(7, 8)]).toEqual([true, true, false])
})
