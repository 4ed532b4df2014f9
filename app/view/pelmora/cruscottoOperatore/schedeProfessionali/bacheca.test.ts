import { expect, test } from 'vitest'
import { righeBacheca, type ArgomentoBacheca, type RispostaBacheca } from './bacheca'
import { disegno } from './disegno'

const risposta = (altro: Partial<RispostaBacheca>): RispostaBacheca => ({
  idRicovero: 7001,
  idArgomento: 31,
  valore: null,
  dettaglio: null,
  noteSkProf: null,
  icona: null,
  ...altro,
})

const AUTONOMIA = { tipoAutomatismo: 1, icona: '12' }
const MALATTIA = { tipoAutomatismo: 8, icona: '61' }
const PANNOLONE = { tipoAutomatismo: 7 }

test.each<[string, Partial<RispostaBacheca>, string[]]>([
  ['yes', { tipo: 2, valore: 2 }, ['SI']],
  ['no', { tipo: 2, valore: 1 }, ['NO']],
  ['not answered', {}, ['NO']],
  ['notes only', { noteArgomento: 'T', noteSkProf: 'Niente pesce' }, []],
  ['autonomous', { ...AUTONOMIA, valore: 2 }, ['verde AUTONOMO']],
  ['autonomous, without a picture', { tipo: 1, valore: 2 }, []],
  ['autonomy 0', { ...AUTONOMIA, valore: 0 }, ['grigio ']],
  ['autonomy 0 with a note', { ...AUTONOMIA, valore: 0, noteSkProf: 'Alzata, con aiuto' }, []],
  ['autonomy not answered, with a note', { ...AUTONOMIA, noteSkProf: 'Alzata' }, ['grigio ']],
  ['meals', { tipoAutomatismo: 6, dettaglio: '0;null;1' }, ['COLAZIONE: TAVOLA', 'CENA: LETTO']],
  ['no pad', { ...PANNOLONE, valore: 1, dettaglio: 'null;null' }, ['NO']],
  ['a pad without its colour', { ...PANNOLONE, valore: 2, dettaglio: 'null;M' }, ['SI', 'M']],
  ['a pad', { ...PANNOLONE, valore: 2, dettaglio: '#2f7fc1;XL' }, ['SI', '#2f7fc1 Azzurro', 'XL']],
  ['no disease', { ...MALATTIA, valore: 0 }, ['grigio ']],
  ['infectious', { ...MALATTIA, valore: 3 }, ['arancio INFETTIVE', 'arancio ']],
  ['both kinds of disease', { ...MALATTIA, valore: 4 }, ['viola INFETTIVA_TRASMISSIBILE', 'viola ']],
])('a cell shows an answer: %s', (_, altro, attesi) => {
  const argomento = { descrizione: 'Deambulazione' } as ArgomentoBacheca
  const segni = disegno(argomento, risposta(altro))
  const dice = segni.map(({ colore, tinta, testo }) => [colore, tinta, testo].filter((t) => t !== undefined).join(' '))
  expect(dice).toEqual(attesi)
  // No answer is told apart by its colour alone.
  expect(
    segni.filter(({ tinta, colore, scritto, tracciato, testo }) => testo && tracciato && (tinta || colore) && !scritto),
  ).toEqual([])
})

test('each answer is shown for its resident and topic, whether the topics have pictures or not', () => {
  const skProf = [
    risposta({ idArgomento: 33, valore: 1 }),
    risposta({ idArgomento: 33, valore: 2 }),
    risposta({ idArgomento: 31, idRicovero: 7002, valore: 2 }),
    risposta({ idArgomento: 32, idRicovero: 9999 }),
    risposta({ idArgomento: 99 }),
  ]
  const righe = righeBacheca({
    listaArgomenti: '31;Occhiali;41;;32;Protesi dentaria;;;33;Spondine;null',
    listaOspiti: '7001;ABRAMI ADELINA;;7002;ABRAMI BRUNO',
    skProf,
  })
  expect(righe.map(({ nominativo, risposte }) => [nominativo, ...risposte.map((r) => r?.valore)])).toEqual([
    ['ABRAMI ADELINA', undefined, undefined, 2],
    ['ABRAMI BRUNO', 2, undefined, undefined],
  ])
  expect(righe[0]!.argomenti.map(({ id, icona }) => [id, icona])).toEqual([
    ['31', '41'],
    ['32', null],
    ['33', null],
  ])
  expect(righeBacheca({ listaArgomenti: '31;Occhiali;41', listaOspiti: '7001;ABRAMI ADELINA', skProf: [] })).toEqual([])
})
