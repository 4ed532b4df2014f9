import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import Testo from '@/view/zel-utils/campi/Testo.vue'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import Gruppo from '@/view/zel-utils/modulo/Gruppo.vue'
import Linguetta from './Linguetta.vue'
import Linguette from './Linguette.vue'
import ZelForm from '@/view/zel-utils/modulo/ZelForm.vue'

class Modulo extends ControllerModulo<Record<string, unknown>> {
  override get bloccato() {
    return this.record.id === 'chiusa'
  }
}

afterEach(() => void vi.useRealTimers())

async function modulo(puoCambiareTab?: (nome: string) => boolean) {
  vi.useFakeTimers()
  const c = new Modulo({})
  c.riempi({ id: 'aperta', prima: 'x', seconda: null })
  const stato = reactive({ inMezzo: false })
  const linguetta = (nome: string, props = {}) =>
    h(Linguetta, { key: nome, nome, titolo: nome, ...props }, () => h(Testo, { name: nome, required: true }))
  const vista = mount(ZelForm, {
    props: { controller: c },
    slots: {
      default: () =>
        h(Linguette, { puoCambiareTab }, () => [
          linguetta('prima'),
          stato.inMezzo && linguetta('terza'),
          linguetta('seconda'),
          linguetta('nascosta', { nascosta: true }),
        ]),
    },
    attachTo: document.body,
  })
  await nextTick()
  const tab = () => vista.findAll('[role=tab]')
  const aperta = () =>
    tab()
      .find((t) => t.attributes('aria-selected') === 'true')
      ?.text()
  return { c, vista, stato, tab, aperta }
}

it('checks the fields of tabs that were never opened, and opens the first tab with an error', async () => {
  const { c, vista, aperta } = await modulo()
  expect(vista.findAll('input')).toHaveLength(1)
  vi.runAllTimers()
  await nextTick()
  expect(aperta()).toBe('prima')
  expect(c.campiValidi()).toBe(false)
  await nextTick()
  await nextTick()
  expect(aperta()).toBe('seconda')
  expect(document.activeElement).toBe(vista.get('[data-ref=seconda].controllo').element)
})

it('asks the screen before it changes the tab, and inserts a tab that appears later', async () => {
  const { stato, tab, aperta } = await modulo((nome) => nome !== 'seconda')
  await tab()[1]!.trigger('click')
  expect(aperta()).toBe('prima')
  stato.inMezzo = true
  await nextTick()
  await nextTick()
  expect(tab().map((t) => t.text())).toEqual(['prima', 'terza', 'seconda'])
  await tab()[1]!.trigger('click')
  expect(aperta()).toBe('terza')
})

it.each([
  ['one tab: it is hidden', 1, false],
  ['two tabs: it is visible', 2, true],
])('the row of tabs, with %s', async (_, quante, visibile) => {
  const linguette = Array.from({ length: quante }, (_, i) => h(Linguetta, { key: i, nome: `${i}`, titolo: `${i}` }))
  const vista = mount(Linguette, { slots: { default: () => linguette }, attachTo: document.body })
  await nextTick()
  expect(vista.get('[role=tablist]').isVisible()).toBe(visibile)
})

it('keeps a group for colleagues open in a locked form, and a locked group locked in an open form', async () => {
  const c = new Modulo({})
  c.riempi({ id: 'chiusa' })
  const vista = mount(ZelForm, {
    props: { controller: c },
    slots: {
      default: () => [
        h(Gruppo, { titolo: 'Primo', terzi: true }, () => h(Testo, { name: 'a' })),
        h(Gruppo, { bloccato: true }, () => h(Testo, { name: 'b' })),
        h(Gruppo, () => h(Testo, { name: 'c' })),
      ],
    },
  })
  const chiusi = () => vista.findAll<HTMLInputElement>('.controllo').map(({ element }) => element.readOnly)
  expect(chiusi()).toEqual([false, true, true])
  c.riempi({ id: 'aperta' })
  await nextTick()
  expect(chiusi()).toEqual([false, true, false])
  expect(vista.get('input').attributes('aria-labelledby')).toBe(vista.get('h2').attributes('id'))
})
