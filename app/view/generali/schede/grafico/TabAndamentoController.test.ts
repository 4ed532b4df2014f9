import { expect, test } from 'vitest'
import { numero, RecordStore, valore, type RecordDi } from '@/data/RecordStore'
import { FormattaData } from '@/std/date'
import { messaggi } from '@/std/messaggi'
import { ControllerGenSchedeVal } from '@/view/zel-utils/schede/ControllerGenSchedeVal'
import { apriVideata } from '@prove/schermo'
import { TabAndamentoController } from './TabAndamentoController'

const campi = { id: numero, scadenza: valore }
class Scala extends ControllerGenSchedeVal<RecordDi<typeof campi>> {
  tipoTestata = 'Tinetti'
  store = new RecordStore(campi, '/zel/qim/vz/ws/skval/tinetti')
  override punteggioMax = 28
}

async function apri(righe: object[], scala: Partial<Scala> = {}) {
  const { schermo, chieste } = await apriVideata(Scala, 'S', { 'skval/graph/get': () => ({ success: true, data: righe }) })
  Object.assign(schermo, scala)
  const c = new TabAndamentoController({ controllerScheda: schermo })
  await c.init()
  const chiesto = () => Object.fromEntries(chieste('skval/graph/get').at(-1)!.query)
  return { c, chiesto, idReg: String(schermo.recordTestata!.id) }
}

test('the first row names the lines of the chart, also those with 0, and all rows give the period', async () => {
  const { c, chiesto } = await apri([
    { data: '2026-01-05T09:00:00', punteggio: 0, punteggioCorretto: 3, lblPunteggioCorretto: 'Corretto per età' },
    { data: '2026-03-02T09:00:00', punteggio: 7, punteggioCorretto: null, totale: 9 },
  ])
  expect(chiesto()).toEqual({ idRicovero: '7002', dal: '', al: '', tutto: '0', codiceModulo: '5' })
  expect(c.grafico).toMatchObject({ categorie: ['05/01/2026', '02/03/2026'], min: 0, max: 28 })
  expect(c.grafico.serie.map(({ titolo, valori }) => [titolo, valori])).toEqual([
    ['PUNTEGGIO', [0, 7]],
    ['Corretto per età', [3, null]],
  ])
  expect(Object.values(c.record).map((giorno) => FormattaData(giorno))).toEqual(['05/01/2026', '02/03/2026'])
  await c.calcolaAndamento()
  expect(chiesto()).toMatchObject({ dal: '2026-01-05T09:00:00', al: '2026-03-02T09:00:00', tutto: '0' })
})

test('a score above the highest one of the scale is not cut off', async () => {
  const { c } = await apri([{ data: '2026-01-05T09:00:00', punteggio: 30 }])
  expect(c.grafico.max).toBe(30)
})

test('bars compare the items of the registration on screen with those of the admission', async () => {
  const { c, chiesto, idReg } = await apri([{ lblPunteggio: 'Ansia', punteggio: 0, punteggioComplessivo: 4 }], {
    andamento: 'barre',
  })
  expect(chiesto()).toMatchObject({ idReg, tutto: '0' })
  expect(c.grafico.serie.map(({ etichette }) => etichette)).toEqual([[{ testo: 'NV' }], [{ testo: '4' }]])
  await c.calcolaAndamento()
  expect(chiesto()).toMatchObject({ idReg, dal: '', al: '', tutto: '1' })
})

test('a radar chart takes its titles from the scale, and shows the date of a point', async () => {
  const { c } = await apri([{ lblPunteggio: 'Nutrirsi', datoRadar2: 5, dal: '2026-01-05', data: '2026-02-05' }], {
    andamento: 'radar',
    configGraficoExtra: ['Ingresso', 'Follow-up', 'Dimissione'].map((titolo) => ({ titolo, colore: '#008000' })),
  })
  expect(c.grafico).toMatchObject({ max: 7, serie: [{ titolo: 'Follow-up', dettagli: ['PUNTEGGIO 5 al  05/02/2026'] }] })
})

test('without results in the period a message appears', async () => {
  const { c } = await apri([])
  expect([c.grafico.serie, messaggi.scatola?.righe]).toEqual([[], [{ testo: 'RISULTATO_VUOTO' }]])
})
