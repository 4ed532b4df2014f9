import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import Cerca from './Cerca.vue'

it('selects its text at the first tap, so that typing starts a new search, and sets the cursor at the next one', async () => {
  const campo = mount(Cerca, { props: { modelValue: 'ABRAMI' }, attachTo: document.body }).get('input')
  const scelto = () => campo.element.selectionEnd! - campo.element.selectionStart!
  await campo.trigger('focus')
  await campo.trigger('click')
  expect(scelto()).toBe(6)
  campo.element.setSelectionRange(2, 2)
  await campo.trigger('click')
  expect(scelto()).toBe(0)
})
