import { expect, test } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { apriVideata, conferma } from '@demo/schermo'
import { NrsVrsVasController } from './NrsVrsVasController'

const [VAS, NRS, VRS] = ['36', '37', '38']
const apri = (bag: object) => apriVideata(NrsVrsVasController, 'S', {}, { codVideata: undefined, ...bag })

test.each([
  ['NRS, no pain at all', NRS, 0, '', '0/10'],
  ['NRS', NRS, 10, '', '10/10'],
  ['VRS', VRS, 3, '', '3/5'],
  ['VAS', VAS, 7, 70, '7/10'],
  ['VAS, left where it begins', VAS, undefined, '', '0/10'],
])('%s: what is sent, and read again', async (_, codVideata, valore, percentuale, totale) => {
  const { schermo, chieste } = await apri({ codVideata })
  await schermo.nuovo()
  if (valore !== undefined) schermo.record.valore = valore
  schermo.record.scadenza = 303
  await conferma(schermo)
  const [salvata] = chieste('skval/dolore/new')
  expect(salvata?.query.toString()).toBe('')
  expect(salvata?.corpo).toEqual({
    id: -9999,
    valore: valore ?? 0,
    note: null,
    scadenza: 303,
    compilatore: 501,
    data: '2026-03-10T10:20:00',
    idRicovero: 7002,
    tipo: codVideata,
    nonSomministrabile: 'F',
    percentuale,
  })
  expect([schermo.totaliVisibili, schermo.totali[0]!.valore, schermo.cursoreFermo]).toEqual([true, totale, true])
  expect(chieste('testate/get').map(({ query }) => query.get('sottoTipoTestata'))).toEqual([codVideata, codVideata])
})

test.each([
  ['no level', NRS, null, 'MSG_VALORE_SELEZIOANTO'],
  ['no level', VRS, null, 'MSG_VALORE_SELEZIOANTO'],
  ['an emptied number, which is no 0,', VAS, null, 'MSG_VALORE_SELEZIOANTO'],
])('%s (%s) is not saved', async (_, codVideata, valore, testo) => {
  const { schermo, chieste } = await apri({ codVideata })
  await schermo.nuovo()
  Object.assign(schermo.record, { valore, note: 'A riposo' })
  await conferma(schermo)
  expect(messaggi.scatola?.righe).toEqual([{ testo }])
  expect(chieste('skval/dolore/new')).toEqual([])
})

test('opened from the parameters it is the scale and the resident of that page, also in the agenda', async () => {
  const { schermo, chieste } = await apri({ sottoTipoTestata: 37 })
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
