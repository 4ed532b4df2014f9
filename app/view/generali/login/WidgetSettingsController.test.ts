import { beforeEach, expect, test, vi } from 'vitest'
import { globals } from '@/data/globals'
import { radiceDa, WidgetSettingsController } from './WidgetSettingsController'

const rete = vi.fn<typeof fetch>()
const controller = { leggiDomini: vi.fn(), leggiOAuth: vi.fn() }
let c: WidgetSettingsController
beforeEach(() => {
  vi.stubGlobal(
    'fetch',
    rete.mockReset().mockImplementation(async () => Response.json({})),
  )
  globals.PathWebService = 'https://prima.example'
  c = new WidgetSettingsController({ controller })
})

test.each([
  [' https://Casa.example/zel2// ', 'https://casa.example/zel2'],
  ['http://10.0.0.7:8080', 'http://10.0.0.7:8080'],
  ['', undefined],
  ['casa.example', undefined],
  ['javascript:alert(1)', undefined],
  ['https://', undefined],
])('the server URL typed as "%s"', (testo, radice) => {
  expect(radiceDa(testo)).toBe(radice)
})

test('the access code is compared exactly', () => {
  c.codice = import.meta.env.VITE_CODICE_IMPOSTAZIONI.toLowerCase()
  c.sblocca()
  expect(c).toMatchObject({ aperto: false, codiceErrato: true })
  c.codice = import.meta.env.VITE_CODICE_IMPOSTAZIONI
  c.sblocca()
  expect(c).toMatchObject({ aperto: true, codiceErrato: false })
})

test('a URL that responds can be applied, and the login reads its options again', async () => {
  c.indirizzo = 'https://casa.example/'
  expect(c.applicabile).toBe(false)
  await c.provaServer()
  expect(rete.mock.lastCall![0]).toBe('https://casa.example/zel/gen/config/serverDateTime')
  expect(c).toMatchObject({ esitoProva: '- test positivo!! -', applicabile: true })
  await c.applica()
  expect(globals.PathWebService).toBe('https://casa.example')
  expect(controller.leggiDomini).toHaveBeenCalledOnce()
  expect(controller.leggiOAuth).toHaveBeenCalledOnce()
})

test('an empty or invalid URL is never applied, not even after a successful test', async () => {
  c.indirizzo = 'https://casa.example'
  await c.provaServer()
  for (const testo of ['', 'casa']) {
    c.indirizzo = testo
    await c.provaServer()
    expect(c).toMatchObject({ esitoProva: '- test negativo!! -', applicabile: false })
    await c.applica()
  }
  expect(globals.PathWebService).toBe('https://prima.example')
})

test('a late response from the former URL does not count for the new one', async () => {
  c.indirizzo = 'https://casa.example'
  const prova = c.provaServer()
  c.indirizzo = 'https://altra.example'
  await prova
  expect(c).toMatchObject({ esitoProva: '- test non eseguito -', applicabile: false })
})
