import { expect, test } from 'vitest'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata } from '@prove/schermo'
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
])('%s gives the total %s and the level %s, which are not sent', async (voti, totale, dolore) => {
  const risposte = Object.fromEntries(Array.from(voti, (voto, i) => [`domanda${i + 1}`, voto]))
  const { schermo, inviate } = await compila(AbbeyPainScaleController, 201, risposte)
  expect(inviate).toEqual([
    { servizio: 'skval/abbeyPainScale/new', query: 'mobile=true', corpo: { ...NUOVA, ...risposte, note: null } },
  ])
  const mostrati = () => [schermo.dirty, schermo.totaliVisibili, ...schermo.totali.map(({ valore }) => valore)]
  expect(mostrati()).toEqual([false, true, totale, dolore])
  schermo.record.note = 'A riposo'
  expect(mostrati()).toEqual([true, true, totale, dolore])
})

test('total and level of pain are updated with each tap, but "no pain" needs all answers', async () => {
  const { schermo } = await apriVideata(AbbeyPainScaleController, 'S', {}, { codVideata: 201 })
  await schermo.nuovo()
  const detti = Array.from('203330', (voto, i) => {
    schermo.record[`domanda${i + 1}` as 'domanda1'] = voto
    return schermo.totali.map(({ valore }) => valore).join(' ')
  })
  expect(detti).toEqual([
    '2/18 ',
    '2/18 ',
    '5/18 ABBEY_PAIN_DOLORE_1',
    '8/18 ABBEY_PAIN_DOLORE_2',
    '11/18 ABBEY_PAIN_DOLORE_2',
    '11/18 ABBEY_PAIN_DOLORE_2',
  ])
})
