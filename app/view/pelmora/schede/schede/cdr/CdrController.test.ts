import { expect, test } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { STADI, type Cdr } from './Cdr'
import { CdrController } from './CdrController'

const NESSUNO = Object.fromEntries(STADI.map(({ name }) => [name, 'F'])) as Partial<Cdr>
const risposte = (...gradi: (number | null)[]) => {
  const [memoria, orientamento, giudizioSolProb, attivitaSociali, casaHobbies, curaPersonale] = gradi
  return { memoria, orientamento, giudizioSolProb, attivitaSociali, casaHobbies, curaPersonale } as Partial<Cdr>
}
const scrivi = (record: Partial<Cdr>) => compila(CdrController, 20, record)

test.each([
  ['most equal to memory', [0.5, 0, 0.5, 0.5, 0.5, 1], '0.5/5 - ( CDR_05_DUBBIA )'],
  ['two above and two below', [1, 2, 2, 0, 0, 1], '1/5 - ( CDR_1_LIEVE )'],
  ['as many above as below', [1, 2, 0, 1, 1, 3], '1/5 - ( CDR_1_LIEVE )'],
  ['three above', [1, 2, 2, 3, 1, 0], '2/5 - ( CDR_2_MODERATA )'],
  ['three equal ones above', [1, 3, 3, 3, 0, 1], '3/5 - ( CDR_3_GRAVE )'],
  ['three below', [2, 1, 1, 1, 3, 3], '1/5 - ( CDR_1_LIEVE )'],
  ['a tie above, where 0.5 comes last', [0, 1, 0.5, 1, 0.5, 0], '1/5 - ( CDR_1_LIEVE )'],
  ['a tie below, where 0.5 comes last', [2, 1, 0.5, 0.5, 1, 2], '1/5 - ( CDR_1_LIEVE )'],
  ['all 0', [0, 0, 0, 0, 0, 0], '0/5 - ( CDR_0_OK )'],
])('%s: %o gives the total %s, which is not sent', async (_, gradi, totale) => {
  const { schermo, inviate } = await scrivi(risposte(...gradi))
  const corpo = { ...NUOVA, ...risposte(...gradi), ...NESSUNO, id: '-9999', scadenza: null }
  expect(inviate).toEqual([{ servizio: 'skval/cdr/new', query: 'mobile=true', corpo }])
  expect([schermo.dirty, schermo.totali[0]!.valore]).toEqual([false, totale])
})

test('choosing a stage clears the answers, and an answer clears the stage', async () => {
  const { schermo, inviate } = await scrivi({ cdr4MoltoGrave: 'T' })
  expect(inviate).toMatchObject([{ corpo: { ...risposte(null, null, null, null, null, null), cdr4MoltoGrave: 'T' } }])
  expect(schermo.totali[0]!.valore).toBe('4/5 - ( CDR_4_MOLTOGRAVE )')
  const scegli = (campo: keyof Cdr, valore: unknown) => {
    Object.assign(schermo.record, { [campo]: valore })
    schermo.suCambio(campo)
    const { memoria, cdr3Grave, cdr4MoltoGrave } = schermo.record
    return [memoria, cdr3Grave, cdr4MoltoGrave]
  }
  expect(scegli('scadenza', 306)).toEqual([null, 'F', 'T'])
  expect(scegli('memoria', 0.5)).toEqual([0.5, 'F', 'F'])
  expect(scegli('cdr3Grave', 'T')).toEqual([null, 'T', 'F'])
  expect(scegli('cdr4MoltoGrave', 'T')).toEqual([null, 'F', 'T'])
  expect(scegli('cdr4MoltoGrave', 'F')).toEqual([null, 'F', 'F'])
})

test.each([
  [
    'all answers except the one on memory',
    risposte(null, 1, 1, 1, 1, 1),
    ['Memoria non compilato'],
    '-/5 - ( CDR_NON_CALCOLABILE )',
  ],
  [
    'the answer on memory and some others',
    risposte(2, 1, null, 1, 1, null),
    ['Giudizio soluzione di problemi non compilato', 'Cura personale non compilato'],
    '1/5 - ( CDR_1_LIEVE )',
  ],
])('with %s, the message names the missing answers', async (_, record, testi, totale) => {
  const { schermo, inviate } = await scrivi(record)
  expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toEqual(testi)
  expect([inviate, schermo.totali[0]!.valore]).toEqual([[], totale])
})
