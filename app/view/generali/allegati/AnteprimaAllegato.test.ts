import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import AnteprimaAllegato from './AnteprimaAllegato.vue'

test.each([
  ['png', 'img'],
  ['mp4', 'video'],
])('a %s that the browser cannot show is replaced by a message', async (fileType, come) => {
  const rete = vi.fn(async (url: string) =>
    url.endsWith('/link')
      ? Response.json({ success: true, data: { filePath: `/zel/a.${fileType}`, fileType } })
      : url.endsWith('/version')
        ? Response.json({ success: true })
        : new Response('no picture'),
  )
  vi.stubGlobal('fetch', rete)
  const vista = mount(AnteprimaAllegato, { props: { id: 5 } })
  expect(vista.find('[aria-label=Caricamento]').exists()).toBe(true)
  await vi.waitFor(() => expect(vista.find(come).exists()).toBe(true))
  await vista.get(come).trigger('error')
  await flushPromises()
  expect(vista.text()).toBe('NO_ANTEPRIMA')
})
