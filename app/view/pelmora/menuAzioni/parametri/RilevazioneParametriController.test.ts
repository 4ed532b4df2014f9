import { expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { livelli } from '@/std/livelli'
import { apriVideata, type Risposte } from '@prove/schermo'
import { avanzamento } from './colonne'
import { RilevazioneParametriController } from './RilevazioneParametriController'

test.each([
  ['not due', null, 1, 1, undefined],
  ['due once', false, 0, 1, { stato: 'mancante', testo: '' }],
  ['due three times', false, 0, 3, { stato: 'mancante', testo: '0/3' }],
  ['begun', true, 2, 3, { stato: 'parziale', testo: '2/3' }],
  ['done', true, 3, 3, { stato: 'completo', testo: '3/3' }],
  ['done more often', true, 4, 3, { stato: 'completo', testo: '4/3' }],
])('a parameter that is %s', (_, spo2ot, freqRilSpo2ot, freqPrescSpo2ot, atteso) => {
  const riga = { idRicovero: 7002, nominativo: '', spo2ot, freqRilSpo2ot, freqPrescSpo2ot }
  expect(avanzamento(riga, 'spo2ot')).toEqual(atteso)
})

const ELENCO = 'parametri/rilevazione/list'
const ANAGRAFICA = 'anagrafica/anagraficautentebyidricovero'

async function apri(risposte?: Risposte) {
  const aperto = await apriVideata(RilevazioneParametriController, 'L', risposte)
  const c = aperto.schermo
  await vi.waitFor(() => expect(c.rilevazioni.stato).toBe('pronta'))
  return { ...aperto, c }
}

test('the list is requested for the whole of today, and for a ward only once the filter is applied', async () => {
  const { c, chieste } = await apri()
  const tutti = { idProfilo: '11', dal: '2026-03-10T00:00:00', al: '2026-03-10T23:59:00', filtroSettori: 'F' }
  Object.assign(c.filtri.record, { sede: 2, reparto: 201 })
  await c.cerca()
  await c.filtri.applica()
  expect(chieste(ELENCO).map(({ query }) => Object.fromEntries(query))).toEqual([
    tutti,
    tutti,
    { ...tutti, sede: '2', reparto: '201' },
  ])
})

test('a cell opens the record of its own resident at the chosen parameter, or a message if the resident is unknown', async () => {
  let ignoto = true
  const { c } = await apri({
    [ANAGRAFICA]: (procedi) => (ignoto ? { success: true, data: null } : procedi().then((risposta) => risposta.json())),
  })
  const [, omonima] = c.rilevazioni.righe.filter(({ nominativo }) => nominativo === 'MINELLI ROSA')
  livelli.pagine = {}
  await c.rileva(omonima!, 'spo2ot')
  expect([messaggi.scatola?.righe[0]?.testo, livelli.pagine]).toEqual(["I dati dell'ospite non sono disponibili.", {}])
  ignoto = false
  await c.rileva(omonima!, 'spo2ot')
  expect(Object.values(livelli.pagine)[0]?.zelConfig).toMatchObject({
    percorsoVideata: 'VZ.parametri.Parametri',
    anagraficaExtra: { idRicovero: 7022, numLetto: '2' },
    parametro: 'spo2ot',
    fromRilevazione: true,
    permesso: 'L',
  })
})
