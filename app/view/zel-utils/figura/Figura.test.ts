import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Figura from './Figura.vue'

const apri = (bloccato = false) => {
  const figura = mount(Figura, { props: { titolo: 'Corpo', larghezza: 300, altezza: 340, segni: [], bloccato } })
  // On screen it is half as large.
  vi.spyOn(figura.find('svg').element, 'getBoundingClientRect').mockReturnValue({
    left: 10,
    top: 20,
    width: 150,
    height: 170,
  } as DOMRect)
  return figura
}

test.each([
  ['a finger', { clientX: 60, clientY: 70 }, { x: 100, y: 100 }],
  ['a finger on the upper left corner, which would be no place', { clientX: 10, clientY: 20 }, { x: 1, y: 1 }],
  ['a finger on the lower right corner', { clientX: 160, clientY: 190 }, { x: 299, y: 339 }],
])('%s touches a point of the picture, not of the screen', async (_, dove, punto) => {
  const figura = apri()
  await figura.trigger('click', dove)
  expect(figura.emitted('tocca')).toEqual([[punto]])
})

test('the arrows go from the middle, or from where a finger was, and Enter touches', async () => {
  const figura = apri()
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowRight', 'Enter']) await figura.trigger('keydown', { key })
  await figura.trigger('click', { clientX: 60, clientY: 70 })
  for (const key of ['ArrowDown', ' ']) await figura.trigger('keydown', { key })
  expect(figura.emitted('tocca')).toEqual([[{ x: 155, y: 160 }], [{ x: 100, y: 100 }], [{ x: 100, y: 105 }]])
})

test('a locked picture is only looked at', async () => {
  const figura = apri(true)
  await figura.trigger('click', { clientX: 60, clientY: 70 })
  await figura.trigger('keydown', { key: 'Enter' })
  expect(figura.emitted('tocca')).toBeUndefined()
})
