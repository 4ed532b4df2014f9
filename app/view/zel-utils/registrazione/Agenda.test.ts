import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { FormattaData } from '@/std/date'
import { messaggi } from '@/std/messaggi'
import { comeCollega } from '@prove/accedi'
import { apriSchermo, conferma } from '@prove/schermo'

const OGNI_MESE = 305
const AL_BISOGNO = 309
const testoScatola = () => messaggi.scatola?.righe.map(({ testo }) => testo).join()

async function apri(risposte?: Parameters<typeof apriSchermo>[1]) {
  const aperto = await apriSchermo('S', risposte)
  await vi.waitFor(() => expect(aperto.schermo.agenda.frequenze).not.toBeNull())
  return aperto
}

test('a new registration is added to the agenda with its save, and its expiry depends on its own date', async () => {
  const { schermo, chieste } = await apri()
  await schermo.nuovo()
  await vi.waitFor(() => expect(schermo.dataOra).not.toBeNull())
  Object.assign(schermo.record, { note: 'Stabile', scadenza: OGNI_MESE })
  schermo.dataOra!.scriviGiorno(new Date(2026, 0, 15))
  await schermo.agenda.cambia()
  expect([schermo.agenda.dentro, FormattaData(schermo.agenda.scadenza)]).toEqual([true, '15/02/2026'])
  expect(chieste('agenda/save')).toEqual([])

  await conferma(schermo)
  const agenda = { idVoceAgenda: 10, funzione: 5, idRicovero: 7002, dataScadenza: '2026-02-15T00:00:00' }
  expect(chieste('parametri/visite/new')[0]!.corpo).toMatchObject({ scadenza: OGNI_MESE, agenda })
  expect([schermo.agenda.dentro, FormattaData(schermo.agenda.scadenza)]).toEqual([true, '15/02/2026'])

  await schermo.nuovo()
  await nextTick()
  expect(schermo.agenda.dentro).toBe(false)
})

test('a saved registration is added and removed at once; meanwhile further taps are ignored, and its resident stays selected', async () => {
  const { schermo, chieste } = await apri()
  schermo.record.scadenza = OGNI_MESE
  await conferma(schermo)
  const cambi = [schermo.agenda.cambia(), schermo.agenda.cambia()]
  expect(schermo.occupata).toBe(true)
  await Promise.all(cambi)
  expect(schermo.agenda.dentro).toBe(true)
  expect(chieste('agenda/save').map(({ corpo }) => corpo)).toMatchObject([
    { idVoceAgenda: 10, idRiferimento: schermo.record.id, funzione: 5, idRicovero: 7002 },
  ])
  const { idAgenda } = schermo.registrazione!
  await schermo.agenda.cambia()
  expect(schermo.agenda.dentro).toBe(false)
  expect(chieste('agenda/delete')[0]!.corpo).toEqual([idAgenda])
})

test('a registration that a colleague has added to the agenda meanwhile is neither added again nor removed', async () => {
  const { schermo, chieste, backend } = await apri()
  schermo.record.scadenza = OGNI_MESE
  const sua = { idVoceAgenda: 10, idRiferimento: schermo.record.id, idRicovero: 7002, dataScadenza: '2026-04-10T00:00:00' }
  expect(await comeCollega({ backend })('agenda/save', {}, { ...sua, funzione: 5 })).toMatchObject({ success: true })
  await schermo.agenda.cambia()
  expect([schermo.agenda.dentro, chieste('agenda/save'), chieste('agenda/delete')]).toEqual([true, [], []])
})

test('if the validities failed to load, a registration with one is not shown as having none', async () => {
  const { schermo } = await apri()
  const { agenda, record } = schermo
  agenda.frequenze = null
  const detto = () => [agenda.testoBreve, agenda.testoScadenza]
  record.scadenza = OGNI_MESE
  expect(detto()).toEqual(['', 'Il server non ha dato le validità: riprovare'])
  record.scadenza = null
  expect(detto()).toEqual(['NESSUNA_FREQUENZA_INSERITA', 'NESSUNA_FREQUENZA_INSERITA'])
})

test('a screen that was opened without its code cannot use the agenda', async () => {
  const { schermo } = await apri()
  delete schermo.pagina.zelConfig.codVideata
  expect([schermo.agenda.modificabile, schermo.agenda.azione.visibile]).toEqual([false, false])
})

test.each([
  ['without a validity', null, 'Campo validità non compilato'],
  ['with a validity that never ends', AL_BISOGNO, 'Campo validità non compilato'],
  ['when the server refuses', OGNI_MESE, 'Agenda chiusa'],
])('nothing is added to the agenda %s', async (_, scadenza, messaggio) => {
  const { schermo } = await apri({ 'agenda/save': () => ({ success: false, message: 'Agenda chiusa' }) })
  schermo.record.scadenza = scadenza
  await schermo.agenda.cambia()
  expect([schermo.agenda.dentro, testoScatola()]).toEqual([false, messaggio])
})

test('a new registration for the agenda needs an expiry date to be saved', async () => {
  const { schermo, chieste } = await apri()
  await schermo.nuovo()
  Object.assign(schermo.record, { note: 'Stabile', scadenza: AL_BISOGNO })
  await schermo.agenda.cambia()
  for (const scadenza of [AL_BISOGNO, null]) {
    expect([schermo.agenda.dentro, testoScatola()]).toEqual([true, 'Campo validità non compilato'])
    messaggi.scatola!.rispondi('ok')
    schermo.record.scadenza = scadenza
    await conferma(schermo)
  }
  expect([chieste('parametri/visite/new'), testoScatola()]).toEqual([[], 'Campo validità non compilato'])
  schermo.record.scadenza = OGNI_MESE
  await conferma(schermo)
  expect(chieste('parametri/visite/new')).toMatchObject([{ corpo: { agenda: { dataScadenza: expect.any(String) } } }])
})

test('a registration saved without response can still be added to the agenda with the next confirm', async () => {
  let perse = 0
  const { schermo } = await apri({
    'parametri/visite/new': async (procedi) => {
      const risposta = await procedi()
      if (perse++) return risposta.json()
      throw new TypeError('Failed to fetch')
    },
  })
  await schermo.nuovo()
  Object.assign(schermo.record, { note: 'Stabile', scadenza: OGNI_MESE })
  await conferma(schermo)
  messaggi.scatola?.rispondi('ok')
  await schermo.agenda.cambia()
  await conferma(schermo)
  expect([schermo.dirty, schermo.agenda.dentro]).toEqual([false, true])
})

test('an annulled registration can be removed from the agenda, but not added', async () => {
  const { schermo } = await apri()
  const { agenda, recordTestata } = schermo
  const puo = () => agenda.azione.visibile
  const prima = puo()
  Object.assign(recordTestata!, { tipoBlocco: [{ codice: 1, valore: 'A' }] })
  const annullata = puo()
  schermo.annota({ idAgenda: 81 })
  expect([prima, annullata, puo()]).toEqual([true, false, true])
})
