import { expect, test } from 'vitest'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata } from '@prove/schermo'
import { ALTRO_PROBLEMA, MHCT, type Mhct } from './Mhct'
import { MhctController } from './MhctController'

const nomi = MHCT.flatMap(({ domande }) => domande.map(({ name }) => name))
const tutte = (punti: number): Partial<Mhct> => ({
  ...Object.fromEntries(nomi.map((nome) => [nome, punti])),
  domanda8Risposta: 3,
  domanda8: null,
})

test('the seventeen questions have six answers each, of which the last is "not known"', () => {
  expect(nomi).toEqual([1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18].map((n) => `domanda${n}`))
  for (const { itemsCfg } of MHCT.flatMap<(typeof MHCT)[0]['domande'][0]>(({ domande }) => domande))
    expect([itemsCfg.map(({ zelInputValue }) => zelInputValue), itemsCfg.at(-1)?.label]).toEqual([
      [0, 1, 2, 3, 4, 9],
      'MHCT_RISPOSTA6',
    ])
})

test.each([
  ['the highest of all', { ...tutte(9), domanda8: 5 }, ['27/27', '18/18', '23/23', '36/36', '54/54', '158/158']],
  ['levels 2 and 3', { ...tutte(0), domanda4: 2, domanda5: 3 }, ['0/27', '5/18', '0/23', '0/36', '0/54', '5/158']],
  ['a grave other problem', { ...tutte(0), domanda1: 9, domanda8Risposta: 5, domanda8: 3 }, ['9/27', '0/18', '3/23', '0/36', '0/54', '12/158']], // prettier-ignore
  ['another problem of no known gravity', tutte(0), ['0/27', '0/18', '0/23', '0/36', '0/54', '0/158']],
])('%s: the answers are saved unchanged, and each section has its score', async (_, risposte, totali) => {
  const { schermo, inviate } = await compila<Mhct, MhctController>(MhctController, 175, risposte)
  expect(inviate).toEqual([{ servizio: 'skval/mhct/new', query: '', corpo: { ...NUOVA, ...risposte } }])
  expect([schermo.dirty, schermo.record]).toMatchObject([false, risposte])
  expect(schermo.totali.map(({ valore }) => valore)).toEqual(totali)
})

test('choosing another problem clears its gravity, or restores the saved one', async () => {
  const { schermo } = await apriVideata(MhctController, 'S', {}, { codVideata: 175 })
  schermo.riempi({ ...schermo.record, domanda8Risposta: 1, domanda8: 2 })
  const cambia = (tipo: number) => {
    schermo.record.domanda8Risposta = tipo
    schermo.suCambio(ALTRO_PROBLEMA.name)
  }
  schermo.record.domanda8 = 5
  cambia(4)
  expect(schermo.record.domanda8).toBe(2)
  await schermo.ripristina()
  await schermo.nuovo()
  schermo.record.domanda8 = 5
  cambia(4)
  expect(schermo.record.domanda8).toBeNull()
})
