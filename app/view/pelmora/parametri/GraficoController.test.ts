import { expect, test, vi } from 'vitest'
import type { Ospite } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import { controlla } from '@/view/zel-utils/videata/ZELViewController'
import { mount } from '@vue/test-utils'
import { disegno, spezzaParole } from './grafico'
import { GraficoController } from './GraficoController'

const RIGHE = [
  { id: 1, data: '2021-03-01T08:00:00', valoreMax: 36.5 },
  { id: 2, data: '2021-04-02T20:00:00', valoreMax: 38 },
]

/** The chart of a temperature, opened on a visit of 10/05/2021. */
async function apri(righe: object[] = RIGHE) {
  messaggi.scatola = null
  const chieste: string[] = []
  vi.stubGlobal('fetch', async (indirizzo: string) => {
    chieste.push(decodeURIComponent(new URL(indirizzo).search))
    return Response.json({ success: true, data: righe })
  })
  let c!: GraficoController
  const setup = () => {
    const anagraficaExtra = { idRicovero: 7 } as Ospite
    c = controlla(GraficoController, {
      parametro: 'temperatura',
      anagraficaExtra,
      dataRegistrazione: new Date(2021, 4, 10, 9, 30),
    })
    return () => null
  }
  mount({ setup })
  await vi.waitFor(() => expect(c.aggiornaStore.inCorso).toBe(false))
  return { c, chieste }
}
const SEMPRE = '?parametro=temperatura&idRicovero=7'

test.each([
  ['the last registrations', { registrazioni: 100 }, '&filtro=1&registrazioni=100'],
  ['a whole year', { tipoRicerca: 2 }, '&filtro=2&dal=2020-05-10T00:00:00&al=2021-05-10T00:00:00&oraDalle=0&oraAlle=23'],
  [
    'a period without hours',
    { tipoRicerca: 2, oraAlle: null, dataDal: new Date(2021, 4, 10) },
    '&filtro=2&dal=2021-05-10T00:00:00&al=2021-05-10T00:00:00',
  ],
  ['a day', { tipoRicerca: 3 }, '&filtro=3&dal=2021-05-10T00:00:00&al=2021-05-10T00:00:00'],
])('the request for %s', async (_, ricerca, query) => {
  const { c, chieste } = await apri()
  expect(chieste).toEqual([`${SEMPRE}&filtro=1&registrazioni=10`])
  Object.assign(c.record, ricerca)
  await c.cerca()
  expect(chieste[1]).toBe(SEMPRE + query)
})

test.each([
  [{ registrazioni: 101 }, 'MSG_LIMITEREGISTRAZIONI'],
  [{ tipoRicerca: 2, dataDal: new Date(2021, 4, 11) }, 'MSG_LIMITE_DATE'],
  [{ tipoRicerca: 2, dataDal: new Date(2020, 4, 9) }, 'MSG_LIMITEMAX_DATE_GRAFICO'],
])('%o is refused: %s', async (ricerca, rifiuto) => {
  const { c, chieste } = await apri()
  Object.assign(c.record, ricerca)
  void c.cerca()
  expect(messaggi.scatola?.righe[0]?.testo).toBe(rifiuto)
  expect(chieste).toHaveLength(1)
})

test('after a search the dates are those of the visits found; without visits there is no chart', async () => {
  const { c } = await apri()
  c.record.tipoRicerca = 2
  await c.cerca()
  expect([c.record.dataDal, c.record.dataAl]).toEqual([new Date(2021, 2, 1), new Date(2021, 3, 2)])
  expect((await apri([])).c.disegno).toBeNull()
  expect(messaggi.scatola?.righe[0]?.testo).toBe('RISULTATO_VUOTO')
})

test('each value of a blood pressure has its own limits', () => {
  const limiti = { warning1Min: 90, warning1Max: 160, warning2Min: 50, warning2Max: 95 }
  const righe = [
    { id: 1, data: '2021-03-01T08:00:00', valoreMax: 120, valoreMin: 80, ...limiti },
    { id: 2, data: '2021-03-02T08:00:00', valoreMax: 170, valoreMin: 45 },
  ]
  const { serie } = disegno('pressioneorto', righe)
  expect(serie.flatMap(({ etichette }) => etichette?.map(({ allarme }) => allarme) ?? [])).toEqual([false, true, false, true])
  expect(serie.map(({ titolo }) => titolo)).toEqual([
    'LIMITEMIN_DIASTOLICA',
    'LIMITEMAX_DIASTOLICA',
    'LIMITEMIN_SISTOLICA',
    'LIMITEMAX_SISTOLICA',
    'SISTOLICA',
    'DIASTOLICA',
  ])
})

test('the axis begins at 0, except for temperatures, where fever would hardly be visible', () => {
  const inizio = (parametro: 'temperatura' | 'frequenza', valoreMax: number) =>
    disegno(parametro, [{ ...RIGHE[0]!, valoreMax }]).min
  expect([inizio('frequenza', 80), inizio('temperatura', 38.5), inizio('temperatura', 33.4)]).toEqual([0, 35, 33])
})

test.each([
  ['a digiuno', 10, 'a digiuno'],
  ['pesato a digiuno', 10, 'pesato a\ndigiuno'],
  ['pesato a digiuno', 6, 'pesato\na\ndigiun\no'],
])('"%s" is split into lines of %i letters', (testo, larghezza, righe) => {
  expect(spezzaParole(testo, larghezza)).toBe(righe)
})
