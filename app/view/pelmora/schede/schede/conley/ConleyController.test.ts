import { expect, test, vi } from 'vitest'
import { apriVideata, conferma } from '@demo/schermo'
import { ConleyController } from './ConleyController'

const TUTTE_SI = { domanda1: '2', domanda2: '1', domanda3: '1', domanda4: '1', domanda5: '2', domanda6: '3' }
const TUTTE_NO = { domanda1: '0', domanda2: '0', domanda3: '0', domanda4: '0', domanda5: '0', domanda6: '0' }
const NESSUNA = { domanda1: null, domanda2: null, domanda3: null, domanda4: null, domanda5: null, domanda6: null }

test.each([
  ['yes to everything', TUTTE_SI, 10, 'Rischio di caduta alto'],
  ['no to everything', TUTTE_NO, 0, 'Rischio di caduta minimo'],
  ['a fall and no sense of danger', { ...TUTTE_NO, domanda1: '2', domanda6: '3' }, 5, 'Rischio di caduta moderato'],
  ['only two questions answered', { ...NESSUNA, domanda4: '1', domanda6: '3' }, 4, 'Rischio di caduta moderato'],
  ['nothing answered', NESSUNA, 0, 'Rischio di caduta minimo'],
])('%s is saved as it stands, with its total', async (_, risposte, punteggio, fascia) => {
  const { schermo, chieste } = await apriVideata(ConleyController, 'S', {}, { codVideata: 31 })
  await schermo.nuovo()
  await vi.waitFor(() => expect(schermo.record.scadenza).toBe(306))
  Object.assign(schermo.record, risposte)
  await conferma(schermo)
  const [salvata] = chieste('skval/conley/new')
  expect(salvata?.query.toString()).toBe('mobile=true')
  expect(salvata?.corpo).toEqual({
    ...risposte,
    id: -9999,
    idRicovero: 7002,
    compilatore: 501,
    data: '2026-03-10T10:20:00',
    scadenza: 306,
    punteggioMassimo: punteggio,
    nonSomministrabile: 'F',
  })
  await vi.waitFor(() => expect(schermo.totali[0]?.valore).toBe(`${punteggio}/10 ${fascia}`))
  expect([schermo.totaliVisibili, schermo.record]).toMatchObject([true, risposte])
})
