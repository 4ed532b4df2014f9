import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import { NuovaVoceController } from '@/view/zel-utils/registrazione/NuovaVoceController'
import { provaRiconferma, RICONFERME } from '@prove/riconferma'
import { apriVideata, conferma, type Risposte } from '@prove/schermo'
import { leggiFamiliari, nuovoFamiliare } from './Familiare'
import NucleoFamiliare from './NucleoFamiliare.vue'
import { SocialeController } from './SocialeController'

beforeEach(() => {
  messaggi.scatola = null
})

const SALVATA = {
  id: 9,
  data: '2026-03-01T10:00:00',
  notePortlet: null,
  dettagli: [
    { id: 71, codRisposta: 114050, note: 'Vive sola' },
    { id: 73, codRisposta: 114053, note: 'Andava a ballare' },
  ],
}
const apri = (altre: Risposte = {}) =>
  apriVideata(SocialeController, 'S', { 'anamnesi/sociale/get': () => ({ success: true, data: [SALVATA] }), ...altre })
const comuni = { compilatore: 501, codEnte: 20, descrizione: '', idRicovero: 7002 }

test('answers are sent with their ids, and answers to former questions stay in the registration', async () => {
  const { schermo, chieste } = await apri()
  Object.assign(ZEL.parametriGenerali, { codEnte: 20 })
  schermo.record._tmp_memo_114051 = 'Pensione minima'
  await conferma(schermo)
  const [update] = chieste('anamnesi/sociale/update')
  const { data } = update!.corpo as { data: string }
  expect(update!.query.toString()).toBe('idTabella=4')
  expect(update!.corpo).toMatchObject({
    id: 9,
    dettagli: [
      { id: 71, codRisposta: 114050, note: 'Vive sola', data, ...comuni },
      { codRisposta: 114051, note: 'Pensione minima', data, ...comuni },
      { codRisposta: 114052, note: null, data, ...comuni },
      { id: 73, codRisposta: 114053, note: 'Andava a ballare', data, ...comuni },
    ],
  })
})

test.each(['copia', 'nuovo'] as const)('after "%s" all answers are sent without ids', async (comando) => {
  const { schermo, chieste } = await apri()
  await schermo[comando]()
  schermo.record.notePortlet = 'Nuova valutazione'
  await conferma(schermo)
  const { dettagli } = chieste('anamnesi/sociale/new')[0]!.corpo as { dettagli: object[] }
  expect(dettagli.map((dettaglio) => 'id' in dettaglio)).toEqual([false, false, false])
})

test('a person is added to the household once, with the corrected data', async () => {
  const persone = ['ROSSI ANNA | Figlia | Via Verdi 12 | 333', 'ROSSI UGO|Figlio']
  const salvati: object[] = []
  const { chieste } = await apri({
    'anagrafica/personariferimento/cbox': () => ({ success: true, data: persone.map((valore) => ({ valore })) }),
    'anamnesi/sociale/familiari/list': () => ({ success: true, data: salvati }),
    'anamnesi/sociale/familiari/new': () => {
      salvati.push({ id: 5, ...(chieste('anamnesi/sociale/familiari/new').at(-1)!.corpo as object) })
      return Promise.reject(new TypeError('Failed to fetch'))
    },
  })
  const vista = mount(NucleoFamiliare, { props: { idRicovero: 7002, scrivibile: true }, attachTo: document.body })
  await vi.waitFor(() => vista.get('[data-ref=BtnAggiungi]').trigger('click'))
  await vi.waitFor(() => expect(vista.findAll('[data-ref=persona] option').length).toBeGreaterThan(2))
  const valori = () =>
    ['grado', 'domicilio', 'telefono'].map((nome) => vista.get<HTMLInputElement>(`[data-ref=${nome}]`).element.value)
  await vista.get('[data-ref=persona]').setValue(persone[0])
  expect(valori()).toEqual(['Figlia', 'Via Verdi 12', '333'])
  await vista.get('[data-ref=persona]').setValue(persone[1])
  expect(valori()).toEqual(['Figlio', '', ''])
  await vista.get('[data-ref=grado]').setValue('Genero')
  await vista.get('.principale').trigger('click')
  await vi.waitFor(() => expect(messaggi.scatola?.righe[0]?.testo).toContain('non ha risposto'))
  await vista.get('.principale').trigger('click')
  await vi.waitFor(() => expect(vista.find('.principale').exists()).toBe(false))
  expect(vista.text()).toContain('ROSSI UGO')
  vista.unmount()
  expect(chieste('anamnesi/sociale/familiari/new').map(({ corpo }) => corpo)).toEqual([
    { nominativo: 'ROSSI UGO', grado: 'Genero', domicilio: null, telefono: null, idRicovero: 7002 },
  ])
})

test.each(RICONFERME)('a member of the household is saved once, though its first save got no response: %s', async (_, caso) => {
  const aperta = await apriVideata(SocialeController)
  const c = new NuovaVoceController(nuovoFamiliare(7002, { righe: (await leggiFamiliari(7002))! }))
  await c.init()
  Object.assign(c.record, { nominativo: 'ROSSI UGO', grado: 'Figlio' })
  await provaRiconferma(aperta, caso, {
    crea: 'anamnesi/sociale/familiari/new',
    altra: { idRicovero: 7002, nominativo: 'ROSSI ANNA' },
    elenco: ['anamnesi/sociale/familiari/list', { idRicovero: 7002 }],
    conferma: () => c.salva(),
    correggi: () => (c.record.grado = 'Genero'),
    dice: ({ nominativo, grado }) => `${nominativo} ${grado}`,
    voci: ['ROSSI UGO Figlio', 'ROSSI UGO Genero', 'ROSSI ANNA undefined'],
    anonime: true,
  })
})
