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

test('the opener gets the result of the screen after the page has closed', () => {
  const { pagina, zelConfig, allaChiusura, vista } = apriPagina()
  expect(zelConfig).toHaveProperty('controllerPageStd', pagina)
  pagina.chiudi(3)
  expect([livelli.attivo, livelli.pagine, allaChiusura.mock.calls]).toEqual(['Level0', {}, []])
  vista.unmount()
  expect(allaChiusura).toHaveBeenCalledExactlyOnceWith(3)
})

test('a page with unsaved changes cannot be left', async () => {
  const { pagina } = apriPagina()
  pagina.controller = { ...SCHERMO, occupata: true }
  await pagina.esci()
  expect(livelli.attivo).toBe('Level1')
  pagina.controller = SCHERMO
  await pagina.esci()
  expect(livelli.attivo).toBe('Level0')
})

test('a page opened from a professional card returns to the card, and skips the pages in between', async () => {
  apri('Generali.pageStd.PageStd')
  apriPagina({ fromSchede: true })
  await apriPagina({ fromSchede: true }).pagina.esci()
  expect([livelli.attivo, Object.keys(livelli.pagine)]).toEqual(['Level1', ['Level1']])
})

test.each([
  [false, 'Level1'],
  [true, 'Level0'],
])('whether a page can be left if its screen answers %s', async (lascia, livello) => {
  const { pagina } = apriPagina()
  pagina.controller = { ...SCHERMO, lascia: async () => lascia }
  await pagina.esci()
  expect(livelli.attivo).toBe(livello)
})

test('if residents are chosen from a list on the page, none is selected at first', () => {
  ZEL.moduli.modulo49.storeAnagraficaSel = { nominativo: 'ABRAMI BRUNO' } as Ospite
  expect(apriPagina().pagina.anagraficaCorrente).not.toBeNull()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  expect(apriPagina({ listaOspiti: true }).pagina.anagraficaCorrente).toBeNull()
})

test('a screen opened from the menu of actions does not show the resident selected before', () => {
  ZEL.moduli.modulo49.storeAnagraficaSel = { nominativo: 'ABRAMI BRUNO' } as Ospite
  livelli.attivo = 'LevelMenuAzioni'
  const voce = { id: 1, descrizione: 'Somministrazione Terapie', form: 'VZ.view.Terapie', tipoPermesso: 'S' as const }
  new MenuAzioniController({ idBottone: 2 }).apriVoce(voce)
  expect(apriPagina({ panelOspite: true }).pagina.anagraficaCorrente).toBeNull()
})
