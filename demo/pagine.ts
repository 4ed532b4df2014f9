import { vi } from 'vitest'
import { globals } from '@/data/globals'
import { leggi } from '@/data/http'
import { salvaToken } from '@/data/sessione'
import { ZEL } from '@/data/ZEL'
import { apri, livelli, type Livello } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import { caricaApplicativi } from '@/std/moduloEntrata'
import { portlet, videate } from '@/std/videateAmmesse'
import { MenuAzioniController } from '@/view/generali/arch/menuAzioni/MenuAzioniController'
import { MenuFascicoloController } from '@/view/generali/arch/menuFascicolo/MenuFascicoloController'
import { PanelPortletController } from '@/view/generali/arch/panelPortlet/PanelPortletController'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import { accedi } from './accedi'
import { creaBackend } from './backend'
import { MENU } from './menu'
import { Rete } from './rete'
import { scegli, Utente } from './utente'

/** A page as its opener puts it on screen. */
export interface PaginaDaAprire {
  classe: string
  zelConfig: BagPagina
}

export const BRUNO = 7002
export const ADELINA = 7001

let server = 0

/** Signs the nurse in at a back end of her own, with nothing open yet and nothing read. */
async function entra() {
  const backend = creaBackend()
  const { token, refreshToken } = await accedi(backend)
  salvaToken(token, refreshToken)
  globals.PathWebService = `http://server-${++server}`
  sessionStorage.clear()
  Object.assign(messaggi, { scatola: null, inCoda: [], avvisi: [] })
  Object.assign(livelli, { attivo: 'Level0', pagine: {} })
  return new Rete(backend)
}

/** Every page that the menus open, once for each screen. */
export async function pagineDeiMenu(): Promise<PaginaDaAprire[]> {
  await entra()
  Object.assign(ZEL.parametriGenerali, { portlet, videate, idProfiloQim: 11, idProfiloPwdDeQim: 4101, codEntePwd: 201 })
  localStorage.setItem('zelTokenScaduto', 'F')
  await caricaApplicativi({ codUtente: 71, codProfilo: 'P71', nomeUtente: 'Cantù Giada', amministratore: 'F' }, leggi)
  await scegli(BRUNO)

  const pagine = new Map<string, PaginaDaAprire>()
  function tocca(attivo: Livello, passo: () => void) {
    Object.assign(livelli, { attivo, pagine: {} })
    passo()
    for (const { classe, zelConfig } of Object.values(livelli.pagine)) {
      const { percorsoVideata } = zelConfig as BagPagina
      if (!pagine.has(percorsoVideata)) pagine.set(percorsoVideata, { classe, zelConfig } as PaginaDaAprire)
    }
  }

  const fascicolo = new MenuFascicoloController({ idBottone: MENU.fascicolo })
  await fascicolo.aggiornaStore()
  for (const voce of fascicolo.voci) {
    tocca('LevelMenuFascicolo', () => fascicolo.tapContainer(voce))
    const { portlet: aperto } = fascicolo
    fascicolo.portlet = null
    for (const tipo of aperto ? ([1, 2] as const) : []) {
      const gruppo = new PanelPortletController({ ...aperto!, tipo })
      await gruppo.aggiornaStore()
      for (const sua of gruppo.voci) tocca('LevelMenuFascicolo', () => gruppo.tapContainer(sua))
    }
  }
  const azioni = new MenuAzioniController({ idBottone: MENU.azioni })
  await azioni.aggiornaStore()
  for (const voce of azioni.voci) tocca('LevelMenuAzioni', () => azioni.tapContainer(voce))
  return [...pagine.values()]
}

const TEMPO = [
  'setTimeout',
  'clearTimeout',
  'setInterval',
  'clearInterval',
  'requestAnimationFrame',
  'requestIdleCallback',
] as const

/** What is asked when a resident is chosen, on any page. */
export const SCELTA_OSPITE = 'anagrafica/getMobile'

/** Screens whose files have arrived. */
const caricate = new Set<string>()

/** Opens a page for a resident, over a back end where nothing was written yet. */
export async function apriPagina({ classe, zelConfig }: PaginaDaAprire, idRicovero: number, strada?: Rete['strada']) {
  vi.useFakeTimers({ now: new Date('2026-03-10T10:00:00'), toFake: ['Date', ...TEMPO] })
  const rete = await entra()
  const utente = new Utente(rete)
  await utente.sceglie(idRicovero)
  rete.chieste = []
  if (strada)
    rete.strada = (procedi, richiesta) => (richiesta.servizio === SCELTA_OSPITE ? procedi() : strada(procedi, richiesta, rete))
  apri(classe, { ...zelConfig })
  if (!caricate.has(zelConfig.percorsoVideata)) await vi.dynamicImportSettled()
  caricate.add(zelConfig.percorsoVideata)
  await rete.quiete()
  // On some pages it is chosen about whom one writes.
  if (utente.vede().righe.includes('SELEZIONARE_OSPITE')) await utente.sceglie(idRicovero)
  return utente
}
