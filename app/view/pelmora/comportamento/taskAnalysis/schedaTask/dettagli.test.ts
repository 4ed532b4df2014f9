import { expect, test } from 'vitest'
import { conta, inAree, inDettagli } from './dettagli'

test.each([
  ['an answer alone', 35, { valore: 35, note: null }, 35],
  ['an answer without its note', '35$$*!', { valore: '35', note: null }, '35'],
  ['an answer with its note', '35$$*!anca', { valore: '35', note: 'anca' }, '35$$*!anca'],
  ['several answers', ';11;12;', { valore: ';11;12;', note: null }, ';11;12;'],
  ['a note on the last of several', ';11;12$$*!anca$$*!;', { valore: ';11;12', note: 'anca' }, ';11;12$$*!anca'],
  [
    'notes on more than one',
    ';11$$*!a$$*!;12$$*!b$$*!;',
    { valore: ';11$$*!a$$*!;12$$*!b$$*!;', note: null },
    ';11$$*!a$$*!;12$$*!b$$*!;',
  ],
  ['several texts', '$$*!21;;;scale$$*!', { valore: '$$*!21;;;scale$$*!', note: null }, '$$*!21;;;scale$$*!'],
  ['a no', 0, { valore: 0, note: null }, 0],
  ['nothing', null, { valore: null, note: null }, null],
])('%s is sent as a value and a note, and can be read back', (_, valore, parti, tornato) => {
  const [dettaglio] = inDettagli([{ id: '-9999', idVzImpModelli: 7, lstDomande: [{ id: 3, idVzImpDomande: 5, valore }] }])
  expect(dettaglio).toEqual({ id: 3, idDomanda: 5, ...parti })
  expect(inAree([{ ...dettaglio!, idArea: 7, tipo: 1 }])).toEqual([
    { id: '-9999', idVzImpModelli: 7, lstDomande: [{ id: 3, idVzImpDomande: 5, tipo: 1, valore: tornato }] },
  ])
})

test('answers are counted in the order in which they were first chosen, with or without an area', () => {
  const scelta = (idRisposta: number | null, descrizioneRisposta: string | null) => ({
    id: 1,
    idDomanda: 1,
    valore: null,
    note: null,
    idRisposta,
    descrizioneRisposta,
  })
  const scelte = [scelta(2, 'Da solo'), scelta(9, 'Con aiuto'), scelta(2, 'Da solo'), scelta(null, null), scelta(12, 'Da solo')]
  expect([...conta(scelte)]).toEqual([
    ['Da solo', 3],
    ['Con aiuto', 1],
  ])
})
