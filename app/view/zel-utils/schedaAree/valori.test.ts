import { expect, test } from 'vitest'
import type { DomandaArea } from './aree'
import { codifica, comeRisposta, decodifica, vietato } from './valori'

const domanda = (tipo: number, ...tipi: number[]): DomandaArea => ({
  id: 5,
  descrizione: 'Domanda',
  tipo,
  risposte: tipi.map((t, i) => ({ id: 11 + i, descrizione: `Risposta ${i}`, tipo: t })),
})
const una = domanda(1, 1, 2)
const piu = domanda(2, 1, 4, 1)
const testo = domanda(3, 1)
const testi = domanda(3, 1, 1, 1)

test.each([
  ['one answer', una, { _tmp_scelta_5: '11' }, 11],
  ['one answer with its note', una, { _tmp_scelta_5: '12', _tmp_nota_12: 'anca; sinistra' }, '12$$*!anca; sinistra'],
  ['no answer', una, {}, null],
  ['several answers', piu, { _tmp_scelta_5: ';11;;12;', _tmp_nota_12: 'gonfiore' }, ';11;12$$*!gonfiore$$*!;'],
  ['none of several', piu, {}, null],
  ['a text', testo, { _tmp_nota_11: 'Scale;;;bagno' }, 'Scale;;;bagno'],
  ['a text left empty', testo, {}, ''],
  ['some of several texts', testi, { _tmp_nota_11: 'scale', _tmp_nota_13: 'bagno' }, '$$*!11;;;scale$$*!13;;;bagno$$*!'],
  ['none of several texts', testi, {}, null],
  ['a yes without note', domanda(4, 6), { _tmp_scelta_5: 'S' }, 1],
  ['a no without note', domanda(4, 6), { _tmp_scelta_5: 'N' }, 0],
  ['a yes with its note', domanda(4, 7), { _tmp_scelta_5: 'S', _tmp_nota_11: 'ogni settimana' }, '1$$*!ogni settimana'],
  ['a no that could have a note', domanda(4, 0), { _tmp_scelta_5: 'N' }, '0$$*!'],
  ['neither yes nor no', domanda(4, 7), {}, null],
])('%s is encoded as the server stores it, and decoded again', (_, di, campi, valore) => {
  expect(codifica(di, campi)).toBe(valore)
  const letti = Object.entries(decodifica(di, valore)).filter(([, testo]) => testo)
  expect(Object.fromEntries(letti)).toEqual(campi)
})

test.each([
  [una, 'anca$$*!', '$$*!'],
  [una, 'anca; femore', undefined],
  [piu, 'anca; femore', ';'],
  [testi, 'prima;;;dopo', ';;;'],
  [testi, 'prima; dopo', undefined],
  [testo, 'prima;;;$$*!', undefined],
])('%o with the text "%s" cannot be encoded because of %s', (di, nota, segno) => {
  expect(vietato(di, { _tmp_nota_11: nota })).toBe(segno)
})

test.each([
  [
    'an answer that is no longer offered, with its note',
    piu,
    2,
    ';11;99$$*!latte$$*!;',
    { _tmp_scelta_5: ';11;;13;;99;' },
    ';11;13;99$$*!latte$$*!;',
  ],
  ['a note that is no longer asked for', piu, 2, ';11$$*!liquidi$$*!;', { _tmp_scelta_5: ';11;;13;' }, ';11$$*!liquidi$$*!;13;'],
  [
    'a single answer to a question that now allows several',
    piu,
    1,
    '99$$*!latte',
    { _tmp_scelta_5: ';13;;99;' },
    ';13;99$$*!latte$$*!;',
  ],
  [
    'a text that is no longer asked for',
    testo,
    3,
    '$$*!11;;;scale$$*!99;;;bagno$$*!',
    { _tmp_nota_11: 'tre scale' },
    '$$*!11;;;tre scale$$*!99;;;bagno$$*!',
  ],
  [
    'the only text of a question that now has several',
    testi,
    3,
    'scale',
    { _tmp_nota_12: 'bagno' },
    '$$*!11;;;scale$$*!12;;;bagno$$*!',
  ],
  [
    'a single text that contains the separator of several texts',
    testi,
    3,
    'scale;;;bagno',
    { _tmp_nota_12: 'letto' },
    '$$*!11;;;scale;;;bagno$$*!12;;;letto$$*!',
  ],
])('%s is kept when another answer changes', (_, di, tipo, salvato, cambi, atteso) => {
  const domanda = comeRisposta(di, salvato, tipo)
  expect(codifica(domanda, { ...decodifica({ ...domanda, tipo }, salvato), ...cambi })).toBe(atteso)
})
