import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { messaggi } from '@/std/messaggi'
import { apriVideata, conferma } from '@demo/schermo'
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

async function scrivi(risposte: object) {
  const aperta = await apriVideata(DrsController, 'S', {}, { codVideata: 82 })
  await aperta.schermo.nuovo()
  await vi.waitFor(() => expect(aperta.schermo.record.scadenza).toBe(306))
  Object.assign(aperta.schermo.record, risposte)
  await conferma(aperta.schermo)
  return aperta
}

test.each([
  ['a score', '4'],
  ['a tracheotomy', 'T'],
  ['dysarthria', 'D'],
])('%s for communication travels with the other answers, without a total, and is read back', async (_, abilitacomunicazione) => {
  const risposte = { ...RISPOSTE, abilitacomunicazione }
  const { schermo, chieste } = await scrivi(risposte)
  const [salvata] = chieste('skval/drs/new')
  expect(salvata?.query.toString()).toBe('mobile=true')
  expect(salvata?.corpo).toEqual({
    ...risposte,
    tracheoafasia: null,
    id: -9999,
    idRicovero: 7002,
    compilatore: 501,
    data: '2026-03-10T10:20:00',
    scadenza: 306,
  })
  expect([schermo.dirty, schermo.recordTestata?.id, schermo.totali]).toEqual([false, schermo.record.id, []])
  expect(schermo.record).toMatchObject(risposte)
})

test('nothing is sent while an item lacks its answer', async () => {
  const { schermo, chieste } = await scrivi({ ...RISPOSTE, impiegabilita: null })
  expect(messaggi.scatola?.righe).toEqual([{ testo: 'MSG_CAMPI_OBBLIGATORI' }])
  expect([chieste('skval/drs/new'), schermo.dirty]).toEqual([[], true])
})

test('with no score to show, the validity stays on screen, but not over what looks back or is on its way', async () => {
  const { schermo, pagina } = await scrivi(RISPOSTE)
  expect([schermo.dirty, schermo.validitaVisibile]).toEqual([false, true])
  schermo.tab = 'TabAndamento'
  expect(schermo.validitaVisibile).toBe(false)
  Object.assign(pagina, { anagraficaCorrente: { idRicovero: 7001 } })
  await nextTick()
  expect([schermo.inCarico, schermo.validitaVisibile]).toEqual([true, false])
  await vi.waitFor(() => expect([schermo.inCarico, schermo.validitaVisibile]).toEqual([false, true]))
})
