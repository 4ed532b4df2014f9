import { expect, test } from 'vitest'
import { compila, NUOVA } from '@prove/compila'
import { AbbeyPainScaleController } from './AbbeyPainScaleController'

test.each([
  ['333333', '18/18', 'ABBEY_PAIN_DOLORE_3'],
  ['333320', '14/18', 'ABBEY_PAIN_DOLORE_3'],
  ['333310', '13/18', 'ABBEY_PAIN_DOLORE_2'],
  ['332000', '8/18', 'ABBEY_PAIN_DOLORE_2'],
  ['331000', '7/18', 'ABBEY_PAIN_DOLORE_1'],
  ['300000', '3/18', 'ABBEY_PAIN_DOLORE_1'],
  ['200000', '2/18', 'ABBEY_PAIN_DOLORE_0'],
  ['000000', '0/18', 'ABBEY_PAIN_DOLORE_0'],
])('%s makes %s, %s, once it is saved, which sends no total, and while it is written', async (voti, totale, dolore) => {
  const risposte = Object.fromEntries(Array.from(voti, (voto, i) => [`domanda${i + 1}`, voto]))
  const { schermo, inviate } = await compila(AbbeyPainScaleController, 201, risposte)
  expect(inviate).toEqual([
    { servizio: 'skval/abbeyPainScale/new', query: 'mobile=true', corpo: { ...NUOVA, ...risposte, note: null } },
  ])
  const mostrati = () => [schermo.dirty, schermo.totaliVisibili, ...schermo.totali.map(({ valore }) => valore)]
  expect(mostrati()).toEqual([false, true, totale, dolore])
  schermo.record.note = 'A riposo'
  expect(mostrati()).toEqual([true, true, totale, dolore])
  // What a resident without all their answers feels is not known yet.
  schermo.record.domanda6 = null
  expect(mostrati()).toEqual([true, true, expect.stringMatching('/18'), ''])
})
