import { expect, test } from 'vitest'
import { annullamento, dettoAnnullato } from './annullamento'
import { soloSua } from './blocchi'

const IDA = { compilatoreNominativo: 'Sala Ida', compilatoreFigProf: 'OSS' }
const QUANDO = '2024-03-02T09:05:00'
const ANNULLATO = 'ANNULLATO DA Sala Ida (OSS) IL_GIORNO 02/03/2024 alle 09:05'

test.each([
  ['by whom and when', IDA, QUANDO, '', ANNULLATO],
  ['why', IDA, QUANDO, 'Ospite sbagliato', `${ANNULLATO}: Ospite sbagliato`],
  ['a reason that adds nothing is left out', IDA, QUANDO, 'Registrazione annullata', ANNULLATO],
  ['a reason that only repeats the name is left out', IDA, QUANDO, 'Annullata da Sala Ida', ANNULLATO],
  ['the name, if only the reason has it', null, null, 'Annullata da Sala Ida', 'Annullata da Sala Ida'],
  [
    'the name in the reason, if there are two',
    IDA,
    QUANDO,
    'Annullata da Rota Ugo',
    'Annullata da Rota Ugo IL_GIORNO 02/03/2024 alle 09:05',
  ],
  ['a day in the form of the server', IDA, '02/03/2024', null, 'ANNULLATO DA Sala Ida (OSS) IL_GIORNO 02/03/2024'],
  ['a name without professional figure', { compilatoreNominativo: 'Sala Ida' }, null, null, 'ANNULLATO DA Sala Ida'],
])('the text about an annulment: %s', (_, da, quando, perche, testo) => {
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
  // The text of another lock state is not the reason of the annulment.
  ['annulled by its date', { deletedData: QUANDO, tipoBlocco: [{ codice: 1, valore: 'L', extra: 'Chiusa' }] }, /alle 09:05$/],
])('the text for an entry that is %s', (_, voce, testo) => {
  expect(annullamento(voce)).toMatch(testo || /^$/)
})

test('an annulled registration names its author only if nobody else may annul it', () => {
  const possono = (...permessiAnnulla: number[]) => soloSua({ compilatore: 7, permessiAnnulla })
  expect([possono(), possono(7), possono(7, 8)]).toEqual([true, true, false])
})
