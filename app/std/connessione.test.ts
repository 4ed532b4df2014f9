import { beforeEach, expect, test, vi } from 'vitest'
import { globals } from '@/data/globals'
import { connessione, provabile, provaConnessione, segnalaConnessione, testoConnessione } from './connessione'

const rete = vi.fn<typeof fetch>()
beforeEach(() => {
  vi.stubGlobal('fetch', rete.mockReset())
  globals.PathWebService = 'https://casa.example'
  segnalaConnessione('hidden')
})

const ok = () => Response.json({})

test.each([
  ['an answer', async () => ok(), 'hidden', ''],
  ['an error', async () => Response.json({}, { status: 500 }), 'unreachable', 'impossibile raggiungere il Server'],
  ['no answer', () => Promise.reject(new TypeError()), 'unreachable', 'impossibile raggiungere il Server'],
])('the result of a connection test with %s', async (_, risposta, stato, messaggio) => {
  rete.mockImplementation(risposta)
  const prova = provaConnessione()
  expect(testoConnessione()).toBe('Tentativo di connessione al server in corso')
  expect(await provabile()).toBe(false)
  await prova
  expect(connessione.stato).toBe(stato)
  expect(testoConnessione()).toContain(messaggio)
  expect(await provabile()).toBe(true)
})

test('a late response changes nothing if the network was lost or a newer test has begun', async () => {
  const risposte: ((risposta: Response) => void)[] = []
  rete.mockImplementation(() => new Promise((risolvi) => risposte.push(risolvi)))
  const prima = provaConnessione()
  segnalaConnessione('lost')
  const seconda = provaConnessione()
  risposte[0]!(ok())
  await prima
  expect(connessione.stato).toBe('testing')
  segnalaConnessione('lost')
  risposte[1]!(ok())
  await seconda
  expect(testoConnessione()).toBe('Connessione assente')
})
