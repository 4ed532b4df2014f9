import { mount } from '@vue/test-utils'
import { nextTick, reactive } from 'vue'
import { expect, test } from 'vitest'
import { livelloKey } from '@/std/livelli'
import { congedo } from '@/std/nonSalvato'
import Finestra from '@/view/zel-utils/finestre/Finestra.vue'
import type { Schermo } from '@/view/zel-utils/registrazione/Pagina'
import { controlla } from '@/view/zel-utils/videata/ZELViewController'
import { PageStdController } from './PageStdController'

/** Whether the browser would ask before it leaves the page. */
async function chiede() {
  await nextTick()
  return !dispatchEvent(new Event('beforeunload', { cancelable: true }))
}

/** A page with a screen on it. */
function apriPagina() {
  const schermo = reactive<Schermo>({ pulsanti: [], menu: [], occupata: false, inCarico: false, mancanze: '', riprova() {} })
  const setup = () => {
    const pagina = controlla(PageStdController, { percorsoVideata: '', tipo: 1, nomeVideata: '', permesso: 'S' })
    pagina.controller = schermo
    return () => null
  }
  return { schermo, pagina: mount({ setup }, { global: { provide: { [livelloKey as symbol]: 'Level1' } } }) }
}

test('the browser asks before it leaves a page with unsaved input, also on a screen below another one', async () => {
  const { schermo: sotto, pagina } = apriPagina()
  apriPagina()
  expect(await chiede()).toBe(false)
  Object.assign(sotto, { occupata: true })
  expect(await chiede()).toBe(true)
  // The form is open, but nothing was typed in it yet.
  Object.assign(sotto, { intatta: true })
  expect(await chiede()).toBe(false)
  Object.assign(sotto, { intatta: false })
  expect(await chiede()).toBe(true)
  pagina.unmount()
  expect(await chiede()).toBe(false)
})

test('unsaved input in a window counts, too, unless the user has agreed to lose it', async () => {
  const finestra = mount(Finestra, { props: { titolo: 'Nuova voce' } })
  expect(await chiede()).toBe(false)
  await finestra.setProps({ ferma: true })
  expect(await chiede()).toBe(true)
  congedo.value = true
  expect(await chiede()).toBe(false)
})
