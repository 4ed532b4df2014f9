import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Figura, { type Segno } from './Figura.vue'

async function apri({ bloccato = false, segni = [] as Segno[] } = {}) {
  const props = { titolo: 'Corpo', immagine: 'corpo.png', larghezza: 300, altezza: 340, segni, bloccato }
  const figura = mount(Figura, { props })
  // The picture is shown at half its size.
  vi.spyOn(figura.find('svg').element, 'getBoundingClientRect').mockReturnValue({
    left: 10,
    top: 20,
    width: 150,
    height: 170,
  } as DOMRect)
  await flushPromises()
  return { figura, piano: figura.find('[aria-label]') }
}

test.each([
  ['a finger', { clientX: 60, clientY: 70 }, { x: 100, y: 100 }],
  ['a finger on the upper left corner, as 0 would mean no mark', { clientX: 10, clientY: 20 }, { x: 1, y: 1 }],
  ['a finger on the lower right corner', { clientX: 160, clientY: 190 }, { x: 299, y: 339 }],
])('%s is converted into a point of the picture', async (_, dove, punto) => {
  const { figura, piano } = await apri()
  await piano.trigger('click', dove)
  expect(figura.emitted('tocca')).toEqual([[punto]])
})

test('arrow keys start from the middle or the last tap, and Enter sets the point', async () => {
  const { figura, piano } = await apri()
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowRight', 'Enter']) await piano.trigger('keydown', { key })
  await piano.trigger('click', { clientX: 60, clientY: 70 })
  for (const key of ['ArrowDown', ' ']) await piano.trigger('keydown', { key })
  expect(figura.emitted('tocca')).toEqual([[{ x: 155, y: 160 }], [{ x: 100, y: 100 }], [{ x: 100, y: 105 }]])
})

test('a locked picture ignores taps and keys', async () => {
  const { figura, piano } = await apri({ bloccato: true })
  await piano.trigger('click', { clientX: 60, clientY: 70 })
  await piano.trigger('keydown', { key: 'Enter' })
  expect(figura.emitted('tocca')).toBeUndefined()
})

test('a point can be set only if the picture is loaded, which can be repeated after an error', async () => {
  const arriva = vi.spyOn(HTMLImageElement.prototype, 'decode').mockRejectedValueOnce(new Error('404'))
  const { figura, piano } = await apri()
  await piano.trigger('click', { clientX: 60, clientY: 70 })
  expect(figura.emitted('tocca')).toBeUndefined()
  await figura.get('button').trigger('click')
  await flushPromises()
  await piano.trigger('click', { clientX: 60, clientY: 70 })
  expect([arriva.mock.calls.length, figura.emitted('tocca')]).toEqual([2, [[{ x: 100, y: 100 }]]])
})

test('a mark outside of the picture is moved to its edge', async () => {
  const { figura } = await apri({ segni: [{ x: 310, y: 352, nome: 'LESIONE', icona: 'segnoLesione' }] })
  expect(figura.get('svg > g').attributes('transform')).toBe('translate(299 339)')
})
