import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { finestre } from '@/std/finestre'
import { apri, chiudi, livelli, livelloKey } from '@/std/livelli'
import { Messaggio, messaggi } from '@/std/messaggi'
import { riaccesso } from '@/std/riaccesso'
import Finestra from './Finestra.vue'
import ScatolaMessaggi from './ScatolaMessaggi.vue'

test('a window closes while another page is open above its own, and opens again afterwards', async () => {
  const onChiudi = vi.fn()
  const provide = { [livelloKey as symbol]: livelli.attivo }
  const vista = mount(Finestra, { props: { titolo: 'Provvedimenti', onChiudi }, global: { provide }, attachTo: document.body })
  const stato = () => [document.querySelector('dialog')?.open, finestre.aperte]
  const prima = stato()
  apri('Prova')
  await nextTick()
  const sotto = stato()
  chiudi()
  await nextTick()
  expect([prima, sotto, stato()]).toEqual([
    [true, 1],
    [false, 0],
    [true, 1],
  ])
  expect(onChiudi).not.toHaveBeenCalled()
  vista.unmount()
  expect(finestre.aperte).toBe(0)
})

test('a window that is open when its page closes no longer counts as open', () => {
  apri('Prova')
  const provide = { [livelloKey as symbol]: livelli.attivo }
  const vista = mount(Finestra, { props: { titolo: 'Ospiti' }, global: { provide }, attachTo: document.body })
  expect(finestre.aperte).toBe(1)
  chiudi()
  vista.unmount()
  expect(finestre.aperte).toBe(0)
})

test('messages wait while a new sign-in is required, whether they came before or after it', async () => {
  mount(ScatolaMessaggi, { attachTo: document.body })
  const mostrato = async () => {
    await new Promise((fatto) => setTimeout(fatto))
    const scatola = document.querySelector('dialog')
    return scatola?.open && scatola.querySelector('.corpo')!.textContent
  }
  void Messaggio('', 'ABRAMI ADELINA')
  expect(await mostrato()).toBe('ABRAMI ADELINA')
  riaccesso.rispondi = () => {}
  void Messaggio('', 'BASSO BRUNO')
  expect(await mostrato()).toBeUndefined()
  riaccesso.rispondi = null
  expect(await mostrato()).toBe('ABRAMI ADELINA')
  messaggi.scatola!.rispondi('ok')
  expect(await mostrato()).toBe('BASSO BRUNO')
})

test('a key pressed twice does not give the first answer to the question that it opened', async () => {
  mount(ScatolaMessaggi, { attachTo: document.body })
  void Messaggio('ATTENZIONE', 'Confermare il valore?', 'YESNO')
  await new Promise((fatto) => setTimeout(fatto))
  const aperta = performance.now()
  const [prima, seconda] = document.querySelectorAll('dialog footer button')
  const risponde = (pulsante: Element | undefined, dopo: number) => {
    const tasto = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    Object.defineProperty(tasto, 'timeStamp', { value: aperta + dopo })
    return pulsante!.dispatchEvent(tasto)
  }
  expect([risponde(prima, 160), risponde(seconda, 160), risponde(prima, 400)]).toEqual([false, true, true])
})
