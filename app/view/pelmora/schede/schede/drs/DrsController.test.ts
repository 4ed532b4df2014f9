import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { compila, NUOVA } from '@prove/compila'
import { DrsController } from './DrsController'

const RISPOSTE = {
  aperturaocchi: '3',
  abilitacomunicazione: '4',
  rispostamotoria: '5',
  nutrirsi: '3',
  sfinteri: '0',
  rassettarsi: '1',
  livellofunzionale: '5',
  impiegabilita: '3',
}

test.each([
  ['a score', '4'],
  ['a tracheotomy', 'T'],
  ['dysarthria', 'D'],
])('%s for communication is saved with the other answers, without a total, and loaded again', async (_, abilitacomunicazione) => {
  const risposte = { ...RISPOSTE, abilitacomunicazione }
  const { schermo, inviate } = await compila(DrsController, 82, risposte)
  expect(inviate).toEqual([
    { servizio: 'skval/drs/new', query: 'mobile=true', corpo: { ...NUOVA, ...risposte, tracheoafasia: null } },
  ])
  expect([schermo.dirty, schermo.recordTestata?.id, schermo.totali]).toEqual([false, schermo.record.id, []])
  expect(schermo.record).toMatchObject(risposte)
})

test('this scale has no score, and shows the validity instead, but not over the trend or while loading', async () => {
  const { schermo, pagina } = await compila(DrsController, 82, RISPOSTE)
  expect([schermo.dirty, schermo.validitaVisibile]).toEqual([false, true])
  schermo.tab = 'TabAndamento'
  expect(schermo.validitaVisibile).toBe(false)
  Object.assign(pagina, { anagraficaCorrente: { idRicovero: 7001 } })
  await nextTick()
  expect([schermo.inCarico, schermo.validitaVisibile]).toEqual([true, false])
  await vi.waitFor(() => expect([schermo.inCarico, schermo.validitaVisibile]).toEqual([false, true]))
})
