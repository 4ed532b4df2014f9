import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ZEL, type Ospite } from '@/data/ZEL'
import { apri, livelli, livelloKey } from '@/std/livelli'
import { MenuAzioniController } from '@/view/generali/menuAzioni/MenuAzioniController'
import { controlla } from '@/view/zel-utils/videata/ZELViewController'
import { PageStdAzioniController, type BagPageStdAzioni } from './PageStdAzioniController'

beforeEach(() => {
  livelli.pagine = {}
  livelli.attivo = 'Level0'
})

const SCHERMO = { pulsanti: [], menu: [], occupata: false, inCarico: false, mancanze: '', riprova() {} }

function apriPagina(bag: Partial<BagPageStdAzioni> = {}) {
  const allaChiusura = vi.fn()
  const zelConfig = { percorsoVideata: '', nomeVideata: '', tipo: 2 as const, permesso: 'S' as const, allaChiusura, ...bag }
  apri('Generali.pageStdAzioni.PageStdAzioni', zelConfig)
  let pagina!: PageStdAzioniController
  const setup = () => {
    pagina = controlla(PageStdAzioniController, zelConfig)
    return () => null
  }
  const vista = mount({ setup }, { global: { provide: { [livelloKey as symbol]: livelli.attivo } } })
  return { pagina, zelConfig, allaChiusura, vista }
}

test('the opener gets what the screen hands back, once the page has closed', () => {
  const { pagina, zelConfig, allaChiusura, vista } = apriPagina()
  expect(zelConfig).toHaveProperty('controllerPageStd', pagina)
  pagina.chiudi(3)
  expect([livelli.attivo, livelli.pagine, allaChiusura.mock.calls]).toEqual(['Level0', {}, []])
  vista.unmount()
  expect(allaChiusura).toHaveBeenCalledExactlyOnceWith(3)
})

test('unsaved changes hold the user back, not the screen', async () => {
  const { pagina } = apriPagina()
  pagina.controller = { ...SCHERMO, occupata: true }
  await pagina.esci()
  expect(livelli.attivo).toBe('Level1')
  pagina.controller = SCHERMO
  await pagina.esci()
  expect(livelli.attivo).toBe('Level0')
})

test('a page of a professional card leads back to the card, past those in between', async () => {
  apri('Generali.pageStd.PageStd')
  apriPagina({ fromSchede: true })
  await apriPagina({ fromSchede: true }).pagina.esci()
  expect([livelli.attivo, Object.keys(livelli.pagine)]).toEqual(['Level1', ['Level1']])
})

test.each([
  [false, 'Level1'],
  [true, 'Level0'],
])('a screen is asked before it is left, and answers %s', async (lascia, livello) => {
  const { pagina } = apriPagina()
  pagina.controller = { ...SCHERMO, lascia: async () => lascia }
  await pagina.esci()
  expect(livelli.attivo).toBe(livello)
})

test('where residents are chosen one after the other, nobody is written to before a choice', () => {
  ZEL.moduli.modulo49.storeAnagraficaSel = { nominativo: 'ABRAMI BRUNO' } as Ospite
  expect(apriPagina().pagina.anagraficaCorrente).not.toBeNull()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  expect(apriPagina({ listaOspiti: true }).pagina.anagraficaCorrente).toBeNull()
})

test('what opens from the menu of actions names nobody who was selected before', () => {
  ZEL.moduli.modulo49.storeAnagraficaSel = { nominativo: 'ABRAMI BRUNO' } as Ospite
  livelli.attivo = 'LevelMenuAzioni'
  const voce = { id: 1, descrizione: 'Somministrazione Terapie', form: 'VZ.view.Terapie', tipoPermesso: 'S' as const }
  new MenuAzioniController({ idBottone: 2 }).apriVoce(voce)
  expect(apriPagina({ panelOspite: true }).pagina.anagraficaCorrente).toBeNull()
})
