import { expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { campoErrato, conferma } from '@prove/schermo'
import { ConleyController } from './ConleyController'

const TUTTE_SI = { domanda1: '2', domanda2: '1', domanda3: '1', domanda4: '1', domanda5: '2', domanda6: '3' }
const TUTTE_NO = { domanda1: '0', domanda2: '0', domanda3: '0', domanda4: '0', domanda5: '0', domanda6: '0' }
const NESSUNA = { domanda1: null, domanda2: null, domanda3: null, domanda4: null, domanda5: null, domanda6: null }

test.each([
  ['yes to everything', TUTTE_SI, 10, 'Rischio di caduta alto'],
  ['no to everything', TUTTE_NO, 0, 'Rischio di caduta minimo'],
  ['a fall and no sense of danger', { ...TUTTE_NO, domanda1: '2', domanda6: '3' }, 5, 'Rischio di caduta moderato'],
])('%s is saved with its total', async (_, risposte, punteggioMassimo, fascia) => {
  const { schermo, inviate } = await compila(ConleyController, 31, risposte)
  const corpo = { ...NUOVA, ...risposte, punteggioMassimo, nonSomministrabile: 'F' }
  expect(inviate).toEqual([{ servizio: 'skval/conley/new', query: 'mobile=true', corpo }])
  expect([schermo.totaliVisibili, schermo.totali[0]?.valore]).toEqual([true, `${punteggioMassimo}/10 ${fascia}`])
  expect(schermo.record).toMatchObject(risposte)
})

test.each([
  ['yes', 'is saved, and they count as 0', [4]],
  ['no', 'is not saved', []],
] as const)('before a save unanswered questions are listed: after "%s" it %s', async (risposta, _, totali) => {
  const due = { ...NESSUNA, domanda4: '1', domanda6: '3' }
  const { inviate, domanda } = await compila(ConleyController, 31, due, {}, risposta)
  const mancano = ['CONLEY_DOMANDA1', 'CONLEY_DOMANDA2', 'CONLEY_DOMANDA3', 'CONLEY_DOMANDA5']
  expect(domanda).toEqual(['Senza risposta, contano 0:', ...mancano, 'Registrare lo stesso?'])
  expect(inviate.map(({ corpo }) => corpo)).toMatchObject(totali.map((punteggioMassimo) => ({ ...due, punteggioMassimo })))
})

test('after "no" the first question without an answer is shown', async () => {
  const { schermo } = await compila(ConleyController, 31, { ...TUTTE_NO, domanda3: null, domanda5: null }, {}, 'no')
  const campi = ['domanda1', 'domanda3', 'domanda5'].map((nome) => ({ ...campoErrato(''), nomi: [nome], mostra: vi.fn() }))
  for (const campo of campi) schermo.campi.add(campo)
  const confermata = conferma(schermo)
  await vi.waitFor(() => expect(messaggi.scatola).toBeTruthy())
  messaggi.scatola!.rispondi('no')
  await confermata
  expect(campi.map(({ mostra }) => mostra.mock.calls.length)).toEqual([0, 1, 0])
})

test.each([{}, { scadenza: 301 }])('without any answer nothing is saved: 0 would mean a low risk (%o)', async (risposte) => {
  const { inviate } = await compila(ConleyController, 31, risposte)
  expect([inviate, messaggi.scatola?.righe]).toEqual([[], [{ testo: expect.stringContaining('Non è stato scritto nulla') }]])
})
