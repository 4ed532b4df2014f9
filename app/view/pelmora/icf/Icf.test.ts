import { expect, test } from 'vitest'
import type { Filtro } from '@/view/zel-utils/registrazione/Testata'
import { apriVideata } from '@prove/schermo'
import { gruppoIcf, IcfController, qualificatore } from './IcfController'

test.each([
  ['d450.2', 'Camminare', null, 'd450 - Camminare', '2'],
  ['d450.2', 'Camminare', 'Con bastone', 'd450 - Camminare_info', '2'],
  ['d450.2.1', null, 'Con bastone', 'd450_info', '2'],
  ['d450', 'Camminare', null, 'd450 - Camminare', ''],
  ['', null, 'Con bastone', '* - codice non esistente', ''],
  [null, 'Camminare', 'Con bastone', '* - codice non esistente', ''],
])('the group of %s, %s, %s: "%s"', (icf, descrizione, istruzioniOperative, gruppo, qualif) => {
  expect([gruppoIcf({ icf, descrizione, istruzioniOperative }), qualificatore({ icf })]).toEqual([gruppo, qualif])
})

test.each([
  ['no filter', null, 'idProfilo=11&attuali=T', 'SITUAZIONE_ATTUALE'],
  ['an empty filter', {}, 'attuali=T', 'SITUAZIONE_ATTUALE'],
  [
    'all of it',
    { storico: 'T', abilita: 'T', situazioneAl: new Date(2025, 11, 31) },
    'attuali=F&dataAl=2026-01-01T00%3A00%3A00&maxResults=0',
    'STORICO, ABILITA, SITUAZIONE_AL31/12/2025',
  ],
])('the request and the description of the list with %s', async (_, filtro, query, contesto) => {
  const { schermo, chieste } = await apriVideata(IcfController)
  schermo.testata.filtro = filtro as Filtro | null
  await schermo.aggiornaStore()
  expect(chieste('icf/utenti/list').at(-1)!.query.toString()).toBe(`idRicovero=7002&${query}`)
  expect(schermo.contesto).toBe(`STAI_VISUALIZZANDO${contesto}`)
  const gruppi = schermo.elenco.righe.map(gruppoIcf)
  expect(gruppi).toEqual([...gruppi].sort((a, b) => a.localeCompare(b, 'it')))
})
