import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ZEL, type Ospite } from '@/data/ZEL'
import { apri, livelli, livelloKey } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import { controlla } from '@/view/zel-utils/componenti/all/ZELViewController'
import { PageStdAzioniController, type BagPageStdAzioni } from './PageStdAzioniController'

/** A page opened from Level2 on Level3. */
function apriPagina(bag: Partial<BagPageStdAzioni> = {}) {
  const allaChiusura = vi.fn()
  const zelConfig = { percorsoVideata: '', nomeVideata: '', tipo: 2 as const, permesso: 'S' as const, allaChiusura, ...bag }
  livelli.attivo = 'Level2'
  apri('Level3', 'Generali.arch.pageStdAzioni.PageStdAzioni', zelConfig)
  let pagina!: PageStdAzioniController
  const setup = () => {
    pagina = controlla(PageStdAzioniController, zelConfig)
    return () => null
  }
  const vista = mount({ setup }, { global: { provide: { [livelloKey as symbol]: 'Level3' } } })
  return { pagina, zelConfig, allaChiusura, vista }
}

test('the opener gets what the screen hands back, once the page has closed', () => {
  const { pagina, zelConfig, allaChiusura, vista } = apriPagina()
  expect(zelConfig).toHaveProperty('controllerPageStd', pagina)
  pagina.chiudi(3)
  expect([livelli.attivo, livelli.pagine.Level3, allaChiusura.mock.calls]).toEqual(['Level2', undefined, []])
  vista.unmount()
  expect(allaChiusura).toHaveBeenCalledExactlyOnceWith(3)
})

test('unsaved changes hold the user back, not the screen', async () => {
  const { pagina } = apriPagina()
  const schermo = { pulsanti: [], menu: [], occupata: true, inCarico: false, mancanze: '', riprova() {} }
  pagina.controller = schermo
  await pagina.esci()
  expect(livelli.attivo).toBe('Level3')
  pagina.controller = { ...schermo, occupata: false }
  await pagina.esci()
  expect(livelli.attivo).toBe('Level2')
})

test('a page of a professional card leads back to the card', async () => {
  await apriPagina({ fromSchede: true, livelloPrec: 'Level2' }).pagina.esci()
  expect(livelli.attivo).toBe('Level1')
})

test.each([
  ['no', 'Level3'],
  ['yes', 'Level2'],
] as const)('an activity begun by wristband asks before it is left: %s', async (risposta, livello) => {
  const uscita = apriPagina({ fromNfc: true }).pagina.esci()
  messaggi.scatola!.rispondi(risposta)
  await uscita
  expect(livelli.attivo).toBe(livello)
})

test('where residents are chosen one after the other, nobody is written to before a choice', () => {
  ZEL.moduli.modulo49.storeAnagraficaSel = { nominativo: 'ABRAMI BRUNO' } as Ospite
  expect(apriPagina().pagina.anagraficaCorrente).not.toBeNull()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  expect(apriPagina({ listaUtenti: true }).pagina.anagraficaCorrente).toBeNull()
})
