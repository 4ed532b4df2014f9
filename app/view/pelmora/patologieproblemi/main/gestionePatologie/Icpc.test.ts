import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { moduloKey, type Modulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { conBackend } from '@prove/conBackend'
import Icpc from './Icpc.vue'

async function apri() {
  const rete = await conBackend()
  const record = reactive({ icpc: null as string | null, ordine: null })
  const modulo = { record, campi: new Set(), bloccato: false } as unknown as Modulo
  const vista = mount(Icpc, { global: { provide: { [moduloKey as symbol]: modulo } } })
  const scelte = () => vista.findAll('select')
  const scelta = (quale: number) => scelte()[quale]!.element.selectedOptions[0]?.text
  return { rete, record, mostra: () => [scelta(0), scelta(1)], scelte }
}

test('the typed code selects category and pathology, even if a response for an earlier code arrives late', async () => {
  const { rete, record, mostra } = await apri()
  let lascia!: () => void
  const attesa = new Promise<void>((fatto) => (lascia = fatto))
  rete.strada = async (procedi, { query }) => {
    if (query.get('codice') === 'B82') await attesa
    return procedi()
  }
  record.icpc = 'B82'
  await nextTick()
  record.icpc = 'K86'
  const ipertensione = ['Apparato cardiovascolare', 'K86 Ipertensione senza complicazioni']
  await vi.waitFor(() => expect(mostra()).toEqual(ipertensione))
  lascia()
  await new Promise((poi) => setTimeout(poi, 20))
  expect(mostra()).toEqual(ipertensione)
  record.icpc = null
  await vi.waitFor(() => expect(mostra()).toEqual(['Non codificata', 'Non codificata']))
})

test('a category limits the pathologies, and a chosen pathology sets the code', async () => {
  const { record, mostra, scelte } = await apri()
  await vi.waitFor(() => expect(scelte()[0]!.text()).toContain('Psichico'))
  await scelte()[0]!.setValue('7')
  await vi.waitFor(() => expect(scelte()[1]!.findAll('option').map((una) => una.text())).toEqual(['', 'P06 Disturbi del sonno', 'P70 Demenza', 'P76 Depressione'])) // prettier-ignore
  await scelte()[1]!.setValue('1011')
  expect(record.icpc).toBe('P70')
  await vi.waitFor(() => expect(mostra()).toEqual(['Psichico', 'P70 Demenza']))
  await scelte()[0]!.setValue('255')
  await vi.waitFor(() => expect(scelte()[1]!.text()).toContain('Non codificata'))
  await scelte()[1]!.setValue('255')
  expect(record.icpc).toBeNull()
})
