import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { RigaAndamento } from './Andamento'
import Rilevazioni from './Rilevazioni.vue'

test('each reading of the day shows its value, even 0, or else its text', async () => {
  const letture = [
    { data: '2026-03-10T08:00:00', parametro: 0, descrizione: null },
    { data: '2026-03-10T12:00:00', parametro: 36.8, descrizione: null },
    { data: '2026-03-10T18:00:00', parametro: null, descrizione: 'Stipsi' },
  ]
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: letture }))
  const riga = { idRicovero: 7001, nominativo: 'ABRAMI ADELINA', nomeParametro: 'Diuresi' } as RigaAndamento
  const finestra = mount(Rilevazioni, { props: { riga, giorno: new Date(2026, 2, 10) }, attachTo: document.body })
  await flushPromises()
  const righe = [...document.querySelectorAll('li')].map(({ textContent }) => textContent!.replace(/\s+/g, ' ').trim())
  expect(righe).toEqual(['Ora: 08:000', 'Ora: 12:0036,8', 'Ora: 18:00Stipsi'])
  finestra.unmount()
})
