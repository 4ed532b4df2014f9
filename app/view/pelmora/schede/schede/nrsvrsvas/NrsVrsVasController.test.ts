import { expect, test } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata, conferma } from '@prove/schermo'
import { NrsVrsVasController } from './NrsVrsVasController'

const [VAS, NRS, VRS] = ['36', '37', '38']

test.each([
  ['NRS, no pain at all', NRS, 0, '', '0/10'],
  ['NRS', NRS, 10, '', '10/10'],
  ['VRS', VRS, 3, '', '3/5'],
  ['VAS', VAS, 7, 70, '7/10'],
])('%s: what is sent, and shown after the save', async (_, codVideata, valore, percentuale, totale) => {
  const { schermo, chieste, inviate } = await compila(NrsVrsVasController, codVideata, { valore })
  const corpo = { ...NUOVA, valore, note: null, tipo: codVideata, nonSomministrabile: 'F', percentuale }
  expect(inviate).toEqual([{ servizio: 'skval/dolore/new', query: '', corpo }])
  expect([schermo.totaliVisibili, schermo.totali[0]!.valore, schermo.cursoreFermo]).toEqual([true, totale, true])
  expect(chieste('testate/get').map(({ query }) => query.get('sottoTipoTestata'))).toEqual([codVideata, codVideata])
})

test.each([
  ['no level', NRS],
  ['no level', VRS],
  ['a deleted number, which does not mean 0,', VAS],
])('%s (%s) is not saved', async (_, codVideata) => {
  const { inviate } = await compila(NrsVrsVasController, codVideata, { valore: null, note: 'A riposo' })
  expect([inviate, messaggi.scatola?.righe]).toEqual([[], [{ testo: 'MSG_VALORE_SELEZIOANTO' }]])
})

test.each([
  [{}, 'yes', [0]],
  [{}, 'no', []],
  [{ note: 'Dorme' }, 'no', []],
] as const)('an untouched VAS asks whether there is no pain: %o, %s', async (record, risposta, salvati) => {
  const { inviate, domanda } = await compila(NrsVrsVasController, VAS, record, {}, risposta)
  expect(domanda).toEqual([expect.stringContaining('«nessun dolore»')])
  expect(inviate.map(({ corpo }) => (corpo as { valore: number }).valore)).toEqual(salvati)
})

test('if it is opened from the parameters, it uses the scale and the resident of that page, also for the agenda', async () => {
  const { schermo, chieste } = await apriVideata(NrsVrsVasController, 'S', {}, { codVideata: undefined, sottoTipoTestata: 37 })
  await schermo.nuovo()
  Object.assign(schermo.record, { valore: 4, scadenza: 303 })
  await schermo.agenda.cambia()
  await conferma(schermo)
  expect(chieste('testate/get')[0]!.query.get('sottoTipoTestata')).toBe('37')
  expect(chieste('skval/dolore/new')[0]!.corpo).toMatchObject({
    tipo: 37,
    agenda: { idVoceAgenda: 10, funzione: 37, idRicovero: 7002, dataScadenza: '2026-03-17T00:00:00' },
  })
  expect(schermo.agenda.dentro).toBe(true)
})
