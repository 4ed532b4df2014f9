import { expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { apriVideata, conferma } from '@demo/schermo'
import { AbbeyPainScaleController } from './AbbeyPainScaleController'

const apri = () => apriVideata(AbbeyPainScaleController, 'S', {}, { codVideata: 201 })
const risposte = (voti: string) => Object.fromEntries(Array.from(voti, (voto, i) => [`domanda${i + 1}`, voto]))

test.each([
  ['333333', '18/18', 'ABBEY_PAIN_DOLORE_3'],
  ['333320', '14/18', 'ABBEY_PAIN_DOLORE_3'],
  ['333310', '13/18', 'ABBEY_PAIN_DOLORE_2'],
  ['332000', '8/18', 'ABBEY_PAIN_DOLORE_2'],
  ['331000', '7/18', 'ABBEY_PAIN_DOLORE_1'],
  ['300000', '3/18', 'ABBEY_PAIN_DOLORE_1'],
  ['200000', '2/18', 'ABBEY_PAIN_DOLORE_0'],
  ['000000', '0/18', 'ABBEY_PAIN_DOLORE_0'],
])('%s makes %s, %s, while it is written and once it is saved, which sends no total', async (voti, totale, dolore) => {
  const { schermo, chieste } = await apri()
  await schermo.nuovo()
  await vi.waitFor(() => expect(schermo.record.scadenza).toBe(306))
  Object.assign(schermo.record, risposte(voti))
  const mostrati = () => [schermo.totaliVisibili, ...schermo.totali.map(({ valore }) => valore)]
  expect([schermo.dirty, ...mostrati()]).toEqual([true, true, totale, dolore])
  await conferma(schermo)
  const [salvata] = chieste('skval/abbeyPainScale/new')
  expect(salvata?.query.toString()).toBe('mobile=true')
  expect(salvata?.corpo).toEqual({
    ...risposte(voti),
    note: null,
    id: -9999,
    idRicovero: 7002,
    compilatore: 501,
    data: '2026-03-10T10:20:00',
    scadenza: 306,
  })
  expect([schermo.dirty, ...mostrati()]).toEqual([false, true, totale, dolore])
})

test('nothing is sent while an item lacks its answer', async () => {
  const { schermo, chieste } = await apri()
  await schermo.nuovo()
  Object.assign(schermo.record, risposte('33333'))
  await conferma(schermo)
  expect(messaggi.scatola?.righe).toEqual([{ testo: 'MSG_CAMPI_OBBLIGATORI' }])
  expect(chieste('skval/abbeyPainScale/new')).toEqual([])
})
