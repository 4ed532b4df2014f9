import { flushPromises, mount } from '@vue/test-utils'
import { vi } from 'vitest'
import type { Component } from 'vue'
import { livelloKey } from '@/std/livelli'
import { nuovoServer } from './nuovoServer'

const WS = '/zel/qim/vz/ws/'

/**
 * For unit tests of the client: a tab of the home over the back end that a user has signed in to. An answer given here stands in
 * for that of the service that it is named after, as long as there is one; `chieste` lists what a service was asked.
 */
export async function apriLinguetta(Linguetta: Component, risposte: Record<string, () => unknown> = {}) {
  nuovoServer()
  const backend = fetch
  const richieste: URL[] = []
  vi.stubGlobal('fetch', async (indirizzo: string, opzioni: RequestInit) => {
    const url = new URL(indirizzo)
    richieste.push(url)
    const risposta = risposte[url.pathname.replace(WS, '')]?.()
    return risposta ? Response.json(risposta) : backend(indirizzo, opzioni)
  })
  const vista = mount(Linguetta, { props: { zelConfig: {} }, global: { provide: { [livelloKey as symbol]: 'Level0' } } })
  await flushPromises()

  /** Touches a button of the tab, or of a window over it. */
  async function tocca(nome: string) {
    const pulsanti = [...document.body.querySelectorAll('button'), ...vista.findAll('button').map(({ element }) => element)]
    const pulsante = pulsanti.find((b) => [b.textContent.trim(), b.getAttribute('aria-label')].includes(nome))
    if (!pulsante) throw new Error(`No button "${nome}"`)
    pulsante.click()
    await flushPromises()
  }
  const chieste = (servizio: string) =>
    richieste.filter(({ pathname }) => pathname === WS + servizio).map(({ searchParams }) => searchParams)
  return { vista, tocca, chieste }
}
