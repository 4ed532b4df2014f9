import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Scorri from './Scorri.vue'

type Dito = [x: number, y: number]

async function pagina() {
  const naviga = vi.fn()
  const slots = {
    default: '<p>Testo</p><input><dialog><b>Sopra</b></dialog><nav style="overflow-x: auto"><i>Linguetta</i></nav>',
  }
  const vista = mount(Scorri, { props: { schermo: { naviga } }, slots, attachTo: document.body })
  vista.get('dialog').element.addEventListener('touchstart', (evento) => evento.stopPropagation())
  Object.defineProperty(vista.get('nav').element, 'scrollWidth', { value: 900 })
  /** Sends a touch event; returns false if its default action, scrolling, was prevented. */
  const tocco = (dove: string, tipo: string, ms: number, ...dita: Dito[]) => {
    const evento = new Event(tipo, { bubbles: true, cancelable: true })
    Object.defineProperty(evento, 'timeStamp', { value: ms })
    Object.assign(evento, { touches: dita.map(([clientX, clientY]) => ({ clientX, clientY })) })
    return vista.get(dove).element.dispatchEvent(evento)
  }
  // Vue ignores an event of the same millisecond in which its listener was attached.
  await new Promise((dopo) => setTimeout(dopo, 2))
  return { naviga, tocco }
}

test.each<[gesto: string, dove: string, ms: number, a: Dito, naviga: string[]]>([
  ['to the right brings the newer registration', 'p', 30, [120, 105], ['sinistra']],
  ['to the left brings the older one', 'p', 30, [80, 95], ['destra']],
  ['up or down scrolls', 'p', 30, [110, 140], []],
  ['after a long press changes nothing', 'p', 900, [120, 100], []],
  ['in a field selects its text', 'input', 30, [120, 100], []],
  ['on a row of tabs scrolls the tabs', 'i', 30, [120, 100], []],
])('a swipe %s', async (_, dove, ms, a, attese) => {
  const { naviga, tocco } = await pagina()
  tocco(dove, 'touchstart', 0, [100, 100])
  const scorre = tocco(dove, 'touchmove', ms, a)
  tocco(dove, 'touchmove', ms + 10, [300, 100])
  expect(naviga.mock.calls.flat()).toEqual(attese)
  expect(scorre).toBe(!attese.length)
})

test('a swipe in a window above, or with two fingers, does not change the registration', async () => {
  const { naviga, tocco } = await pagina()
  tocco('p', 'touchstart', 0, [100, 100])
  tocco('b', 'touchstart', 200, [100, 100])
  expect(tocco('b', 'touchmove', 230, [200, 100])).toBe(true)
  tocco('p', 'touchstart', 500, [100, 100])
  tocco('p', 'touchstart', 510, [100, 100], [200, 100])
  tocco('p', 'touchmove', 540, [60, 100], [240, 100])
  expect(naviga).not.toHaveBeenCalled()
})
