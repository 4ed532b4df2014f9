import { beforeEach, expect, test } from 'vitest'
import { MenuAzioniController } from '@/view/generali/menuAzioni/MenuAzioniController'
import { PanelPortletController } from '@/view/generali/panelPortlet/PanelPortletController'
import { conBackend } from '@prove/conBackend'
import { perduta, regolare } from '@prove/rete'
import { MenuFascicoloController } from './MenuFascicoloController'
import { cercaVoci, type VoceVideata } from './voci'
import { vociFascicolo } from './vociFascicolo'

beforeEach(() => sessionStorage.clear())

const voce = (dati: Partial<VoceVideata>): VoceVideata => ({ id: 1, descrizione: '', tipoPermesso: 'S', ...dati })
const TERAPIE = voce({ codVideata: 'Terapie', form: 'VZ.terapie.view.TerapieMain' })
const PROGETTO = voce({ descrizione: 'Progetto' })
const piano = (descrizione: string, tipoPermesso: 'L' | 'N') => voce({ descrizione, tipoPermesso })

test.each<[string, VoceVideata[], Partial<VoceVideata>[]]>([
  ['a screen by its code', [voce({ codVideata: 'Ausili', descrizione: 'Aiuti' })], [{ descrizione: 'Aiuti' }]],
  ['a screen without a code by its caption', [voce({ descrizione: 'Ausili' })], [{ descrizione: 'Ausili' }]],
  ['no screen that this client lacks', [voce({ codVideata: 'Cartella', descrizione: 'Ausili' })], []],
  ['the prescriptions to who may write them', [TERAPIE], [TERAPIE]],
  ['the prescriptions to nobody else', [{ ...TERAPIE, tipoPermesso: 'L' }], []],
  [
    'the physical examination under any code',
    [voce({ codVideata: 'EO', form: 'VZ.anamnesi.esameobiettivo.view.EsameObiettivo' })],
    [{ codVideata: 'EO' }],
  ],
  [
    'the care plans when one of them may be seen',
    [PROGETTO, piano('P.R.I.', 'N'), piano('P.A.I.', 'L'), piano('Programma', 'N')],
    [{ tipoPermesso: 'S', piani: { permessiPri: 'N', permessiPai: 'L', permessiProgramma: 'N', permessiPi: undefined } }],
  ],
  [
    'the care plans to nobody when none may be',
    [PROGETTO, piano('P.R.I.', 'N'), piano('P.A.I.', 'N'), piano('Programma', 'N')],
    [{ tipoPermesso: 'N' }],
  ],
])('the resident file offers %s', (_, voci, offerte) => expect(vociFascicolo(voci)).toMatchObject(offerte))

test.each([
  ['the resident file', () => new MenuFascicoloController({ idBottone: 4901 }), 'Allergie / Intolleranze', 'P.A.I.'],
  ['the actions', () => new MenuAzioniController({ idBottone: 4902 }), 'Azioni Diari Parametri', 'FASCICOLO'],
  ['the scales', () => new PanelPortletController({ idPortlet: 49002, titolo: '', tipo: 1 }), 'Scheda CGI-I', '96'],
])('%s: the entries are loaded once a session', async (_, crea, presente, assente) => {
  const rete = await conBackend()
  const primo = crea()
  await primo.voci.aggiornaStore()
  const descrizioni = primo.voci.righe.map(({ descrizione }) => descrizione)
  expect(descrizioni).toContain(presente)
  expect(descrizioni).not.toContain(assente)

  rete.chieste = []
  const secondo = crea()
  await secondo.voci.aggiornaStore()
  expect(secondo.voci.righe).toEqual(primo.voci.righe)
  expect(rete.chieste).toEqual([])
})

test('the actions have their own order, whatever the server’s', async () => {
  await conBackend()
  const menu = new MenuAzioniController({ idBottone: 4902 })
  await menu.voci.aggiornaStore()
  expect(menu.voci.righe.map(({ codVideata }) => codVideata)).toEqual([
    'Azioni Diari Parametri',
    'Azioni Diari Parametri',
    'Somministrazione Terapie',
    'Azioni Rilevazione Attivita',
    'Consegne libere - da reparto',
  ])
  expect(cercaVoci(menu.voci.righe, 'TERAP')).toHaveLength(1)
})

test('a menu that failed to load shows an error, and can be loaded again', async () => {
  const rete = await conBackend()
  rete.strada = perduta
  const menu = new MenuAzioniController({ idBottone: 4902 })
  await menu.voci.aggiornaStore()
  expect(menu.voci.stato).toBe('errore')
  rete.strada = regolare
  await menu.voci.aggiornaStore()
  expect(menu.voci.righe).toHaveLength(5)
})
