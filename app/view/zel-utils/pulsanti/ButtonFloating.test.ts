import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import ButtonFloating from './ButtonFloating.vue'

test('entries that change while the menu is open cause no layout shift, and appear the next time it opens', async () => {
  const voci = (...visibili: string[]) =>
    ['Allegati', 'Consegna', 'In agenda'].map((id) => ({
      ...{ id, etichetta: id, icona: 'altro' as const, visibile: visibili.includes(id) },
      comando: () => {},
    }))
  const vista = mount(ButtonFloating, { props: { voci: voci('Allegati', 'In agenda') } })
  const posti = () => vista.findAll('.voce').map((voce) => (voce.classes('assente') ? '' : voce.text()))
  const tocca = () => vista.get('[data-ref=BtnMore]').trigger('click')
  await tocca()
  await vista.setProps({ voci: voci('Consegna', 'In agenda') })
  expect(posti()).toEqual(['', 'In agenda'])
  await tocca()
  await tocca()
  expect(posti()).toEqual(['Consegna', 'In agenda'])
})
