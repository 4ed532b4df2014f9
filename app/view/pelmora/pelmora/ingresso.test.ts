import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import SchedaSezioni from '@/view/zel-utils/sezioni/SchedaSezioni.vue'
import { apriVideata, campoErrato, conferma } from '@prove/schermo'
import { PelmoraConcisaController } from './PelmoraConcisaController'
import { RaccoltaBisogniController } from './RaccoltaBisogniController'
import { SceltaPelmoraController } from './SceltaPelmoraController'

beforeEach(() => {
  messaggi.scatola = null
})

const riga = (campi: object) => ({ success: true, data: [{ id: 9, data: '2026-03-01T10:00:00', ...campi }] })

test.each([
  [0, 'estesa'],
  [1, 'concisa'],
  [2, undefined],
])('a profile with the setting %s uses the version: %s', async (sceltaPelmora, versione) => {
  const aperta = await apriVideata(SceltaPelmoraController as never, 'S', {
    'ce/estesa/pers': () => ({ success: true, data: { impostazioni: { sceltaPelmora } } }),
  })
  const schermo = aperta.schermo as unknown as SceltaPelmoraController
  await vi.waitFor(() => expect(schermo.impostazioni.stato).toBe('pronta'))
  expect(schermo.versione).toBe(versione)
})

test('unticked boxes and an empty feeding are sent as the server expects them', async () => {
  const { schermo, chieste } = await apriVideata(PelmoraConcisaController, 'S', {
    'ce/pelmora/get': () => riga({ interMusica: 'T', ausiliCuscini: 'T', alimentazione: null, peso: 104, altroCampo: 1 }),
  })
  Object.assign(schermo.record, { interMusica: 'F', ausiliCuscini: 'F' })
  await conferma(schermo)
  expect(chieste('ce/pelmora/update')[0]!.corpo).toMatchObject({
    interMusica: null,
    interTv: null,
    ausiliCuscini: 'F',
    alimentazione: '',
    peso: 104,
  })
})

test.each([
  [
    'an answer whose question was hidden by a new answer is cleared',
    { medicazioni: 'T', medUlcere: 'T' },
    { medicazioni: 'F' },
    null,
  ],
  ['an answer to a hidden question is cleared', { medicazioni: 'F' }, { medUlcere: 'T' }, null],
  [
    'an answer that another program has saved without its question is kept',
    { medicazioni: 'F', medUlcere: 'T' },
    { note: 'Sereno' },
    'T',
  ],
])('%s when the registration is saved', async (_, salvati, cambi, medUlcere) => {
  const { schermo, chieste } = await apriVideata(PelmoraConcisaController, 'S', { 'ce/pelmora/get': () => riga(salvati) })
  Object.assign(schermo.record, cambi)
  await conferma(schermo)
  expect(chieste('ce/pelmora/update')[0]!.corpo).toMatchObject({ medUlcere })
})

test.each(['update', 'new'])('a risk of infection without a box in this form stays unchanged: %s', async (servizio) => {
  const { schermo, chieste } = await apriVideata(RaccoltaBisogniController, 'S', {
    'ce/pairaccoltadati/get': () => riga({ rischioInfezione: '01000001' }),
  })
  expect(schermo.record).toMatchObject({ _tmp_infezioni_0: 'F', _tmp_infezioni_1: 'T' })
  if (servizio === 'new') await schermo.copia()
  schermo.record._tmp_infezioni_0 = 'T'
  await conferma(schermo)
  expect(chieste(`ce/pairaccoltadati/${servizio}`)[0]!.corpo).toMatchObject({ rischioInfezione: '11000001', tipoScheda: 1 })
})

test('if "drinks alcohol" is unticked, the quantity is cleared, and stays empty when it is ticked again', async () => {
  const { schermo } = await apriVideata(RaccoltaBisogniController, 'S', {
    'ce/pairaccoltadati/get': () => riga({ usoAlcool: 'T', quantoBeve: 'Un bicchiere a pasto' }),
  })
  const vista = mount(SchedaSezioni, { props: { controller: schermo } })
  const beve = () => vista.find<HTMLInputElement>('[data-ref=quantoBeve]')
  const prima = beve().element.value
  for (const chiesto of [false, true]) {
    await vista.get('[data-ref=usoAlcool] button').trigger('click')
    expect(beve().exists()).toBe(chiesto)
  }
  expect([prima, beve().element.value]).toEqual(['Un bicchiere a pasto', ''])
})

async function scrivi(campi: object) {
  const aperta = await apriVideata(RaccoltaBisogniController, 'S')
  await aperta.schermo.nuovo()
  await vi.waitFor(() => expect(aperta.schermo.dataOra).toBeTruthy())
  Object.assign(aperta.schermo.record, campi)
  return { ...aperta, salvate: () => aperta.chieste('ce/pairaccoltadati/new').length }
}

test('unusual values are confirmed with one question before the save', async () => {
  const { schermo, salvate } = await scrivi({ frequenza: 220, temperatura: 50, pressioneMinOrto: 90, pressioneMaxOrto: 90 })
  const rispondi = async (risposta: 'yes' | 'no') => {
    const salva = schermo.conferma()
    await vi.waitFor(() => expect(messaggi.scatola?.titolo).toBe('ATTENZIONE'))
    messaggi.scatola!.rispondi(risposta)
    await salva
  }
  await rispondi('no')
  expect([salvate(), schermo.record.frequenza]).toEqual([0, 220])
  await rispondi('yes')
  expect(salvate()).toBe(1)
})

test('the lower blood pressure must not be above the higher one', async () => {
  const { schermo, salvate } = await scrivi({ pressioneMinOrto: 90, pressioneMaxOrto: 80 })
  await conferma(schermo)
  expect(messaggi.scatola?.righe[0]?.testo).toContain('PRESSIONE_DIASTOLICA')
  expect(salvate()).toBe(0)
})

test('an invalid value is not reported as a missing one', async () => {
  const { schermo, salvate } = await scrivi({})
  schermo.campi.add(campoErrato('Massimo 1 decimale'))
  await conferma(schermo)
  expect([messaggi.scatola?.righe[0]?.testo, salvate()]).toEqual(['Correggere i valori segnalati', 0])
})
