import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { ZelRootServer } from '@/data/http'
import { ZEL, type Operatore } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import Testo from '@/view/zel-utils/campi/Testo.vue'
import NuovaVoce from './NuovaVoce.vue'
import type { BagVoce } from './NuovaVoceController'

const salva = vi.fn<() => unknown>()
beforeEach(() => {
  messaggi.scatola = null
  ZEL.moduli.modulo49.operatore = { id: 501 } as Operatore
  salva.mockReset()
  vi.stubGlobal('fetch', async (indirizzo: string) => {
    const risposte: Record<string, () => unknown> = {
      serverDateTime: () => ({ success: true, data: '2026-03-10T10:20:00' }),
      getbyidprofilo: () => ({ success: true, data: [] }),
      new: salva,
    }
    return Response.json(await risposte[new URL(indirizzo).pathname.split('/').at(-1)!]!())
  })
})

async function apri(bag: Partial<BagVoce> = {}, required = true) {
  const indirizzo = `${ZelRootServer}/new`
  const comuni = { titolo: 'Monitoraggio', indirizzo, annulla: '', elenco: { righe: [] }, rileggi: async () => [] }
  const zelConfig = { ...comuni, campi: { note: null }, legami: { idTe: 9 }, ...bag }
  const campo = () => h(Testo, { name: 'note', label: 'NOTE', required })
  const vista = mount(NuovaVoce, { props: { zelConfig }, slots: { default: campo }, attachTo: document.body })
  const valore = (selettore: string) => vista.get<HTMLInputElement>(selettore).element.value
  await vi.waitFor(() => expect(valore('[placeholder^=oo]')).toBe('10:20'))
  const conferma = () => vista.get('.principale').trigger('click')
  return { vista, valore, conferma }
}
const scritto = () => messaggi.scatola?.righe.map(({ testo }) => testo).join()

test.each([
  ['refused', () => ({ success: false, message: 'Il periodo è chiuso' }), /Il periodo è chiuso/],
  ['lost', () => Promise.reject(new TypeError('Failed to fetch')), /Il server non ha risposto/],
])('if the save of an entry is %s, the input stays, and the user is told', async (_, risposta, perche) => {
  const { vista, valore, conferma } = await apri()
  await vista.get('[data-ref=note]').setValue('Urine limpide')
  salva.mockImplementation(risposta)
  await conferma()
  await vi.waitFor(() => expect(scritto()).toMatch(perche))
  expect(valore('[data-ref=note]')).toBe('Urine limpide')
  expect(vista.emitted('salvata')).toBeUndefined()

  salva.mockImplementation(() => ({ success: true, data: { id: 77 } }))
  await conferma()
  await vi.waitFor(() => expect(vista.emitted('salvata')).toEqual([[77]]))
})

test.each([
  ['a few words are discarded at once', 'Urine', false],
  ['a long note is discarded after a question', 'Urine limpide al mattino, torbide e scarse dal pomeriggio', true],
])('%s', async (_, nota, chiesto) => {
  const { vista } = await apri()
  await vista.get('[data-ref=note]').setValue(nota)
  expect(vista.find('[aria-label=Chiudi]').exists()).toBe(false)
  for (const risposta of chiesto ? (['no', 'yes'] as const) : [undefined]) {
    expect(vista.emitted('chiudi')).toBeUndefined()
    await vista.get('footer .pulsante').trigger('click')
    if (risposta) await vi.waitFor(() => expect(scritto()).toContain('Cancellare'))
    if (risposta) messaggi.scatola!.rispondi(risposta)
    await flushPromises()
  }
  expect(vista.emitted('chiudi')).toHaveLength(1)
})

test('a required field must be filled in; without required fields date and time are enough', async () => {
  salva.mockImplementation(() => ({ success: true, data: { id: 77 } }))
  const obbligata = await apri()
  await obbligata.conferma()
  await vi.waitFor(() => expect(scritto()).toBe('Il campo NOTE è obbligatorio'))
  expect(salva).not.toHaveBeenCalled()
  const libera = await apri({}, false)
  await libera.conferma()
  await vi.waitFor(() => expect(libera.vista.emitted('salvata')).toEqual([[77]]))
})

test('a time before that of the event is allowed on the same day, with a hint', async () => {
  const { vista, conferma } = await apri({ dopo: new Date(2026, 2, 10, 8, 30) })
  salva.mockImplementation(() => ({ success: true, data: { id: 77 } }))
  await vista.get('[data-ref=note]').setValue('Urine limpide')
  await vista.get('[placeholder^=oo]').setValue('08:05')
  expect(vista.text()).toContain('Non prima delle 08:30')
  await conferma()
  await vi.waitFor(() => expect(vista.emitted('salvata')).toEqual([[77]]))
})

test('a deleted date is restored, and an incomplete one is not saved', async () => {
  const { vista, valore, conferma } = await apri()
  const giorno = vista.get('[placeholder^=gg]')
  await giorno.setValue('')
  await giorno.trigger('blur')
  expect(valore('[placeholder^=gg]')).toBe('10/03/2026')
  await giorno.setValue('05/03/20')
  await conferma()
  expect(vista.text()).toContain('Data non valida')
  expect(salva).not.toHaveBeenCalled()
})
