import { afterEach, vi } from 'vitest'

/**
 * Test files share their modules, which saves most of their time: what one test leaves behind is no part of the next. Its
 * screens go, and with them whatever they would still ask for.
 */
async function nelBrowser() {
  const { disableAutoUnmount, enableAutoUnmount } = await import('@vue/test-utils')
  const { globals } = await import('@/data/globals')
  const { regolaRottura } = await import('@/data/rete')
  const { cancellaSessione } = await import('@/data/sessione')
  const { ZEL } = await import('@/data/ZEL')
  const { fineAttesa } = await import('@/std/attesa')
  const { finestre } = await import('@/std/finestre')
  const { livelli } = await import('@/std/livelli')
  const { messaggi } = await import('@/std/messaggi')
  const { congedo } = await import('@/std/nonSalvato')
  const { regolaOrologio, suOraIncerta } = await import('@/std/oggi')
  const { scelte } = await import('@/std/moduloEntrata')
  const { riaccesso } = await import('@/std/riaccesso')

  // Without developer tools Vue keeps all that it would tell them until a clock has run that tests stop: every page that was ever open.
  Object.assign(globalThis, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })
  // The server of most tests has finished by the time that the connection breaks.
  regolaRottura(0)
  vi.useRealTimers()
  vi.unstubAllGlobals()
  regolaOrologio(new Date())
  // Tests set the clock all the time, and most have no server that could tell the right one.
  suOraIncerta(async () => undefined)
  cancellaSessione({ scaduta: false })
  localStorage.clear()
  ZEL.parametriGenerali = { portlet: [], videate: [], produzione: false }
  ZEL.moduli = { modulo49: {} }
  scelte.clear()
  Object.assign(globals, { AppIsNative: false, PathWebService: location.origin, AppNative: { PathIsSet: false, IDPathWS: 0 } })

  afterEach(() => {
    Object.assign(messaggi, { scatola: null, inCoda: [], avvisi: [] })
    Object.assign(livelli, { attivo: 'Level0', pagine: {} })
    finestre.aperte = 0
    congedo.value = false
    riaccesso.rispondi = null
    fineAttesa(true)
    regolaRottura(0)
    localStorage.clear()
    sessionStorage.clear()
    // The window of a choice belongs to no component, so nothing else removes it.
    document.body.replaceChildren()
  })
  // Hooks run from the last one back: the screens go before what they leave is cleared away.
  disableAutoUnmount()
  enableAutoUnmount(afterEach)
}

if (typeof document !== 'undefined') await nelBrowser()
