import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { conBackend } from '@prove/conBackend'
import { perduta, regolare } from '@prove/rete'
import type { EdizioneIcd } from './Icd'
import WinPatologie from './WinPatologie.vue'

async function apri(edizione: EdizioneIcd = 1) {
  const rete = await conBackend()
  const chieste = () => rete.chieste.map(({ servizio, query }) => `${servizio.split('icd/')[1]}?${query}`)
  const vista = mount(WinPatologie, { props: { edizione, idRicovero: 7002 } })
  const pulsante = (testo: string) =>
    vista.findAll('button').find((b) => b.attributes('aria-label') === testo || b.text().includes(testo))!
  const [codice, descrizione] = vista.findAll('input')
  return {
    vista,
    cercate: () => chieste().filter((indirizzo) => indirizzo.includes('/search')),
    lette: () => chieste().filter((indirizzo) => indirizzo.includes('/tree')),
    righe: () => vista.get('[data-ref=Grid]').findAll('li').map((riga) => riga.text()), // prettier-ignore
    codice: codice!,
    descrizione: descrizione!,
    rete,
    tocca: async (testo: string) => {
      await vi.waitFor(() => expect(pulsante(testo)).toBeTruthy())
      await pulsante(testo).trigger('click')
    },
  }
}

test('each key searches for the code as a text, and an empty field for nothing', async () => {
  const { vista, codice, cercate, righe, tocca } = await apri()
  await codice.setValue('E885')
  await tocca('Caduta per scivolamento')
  expect(vista.emitted('scelta')).toEqual([[{ icd: 'E885.9', descrizione: 'Caduta per scivolamento o inciampo', icpc: null }]])
  await codice.setValue('')
  expect([cercate(), righe()]).toEqual([['icd9cm/search?idRicovero=7002&desc=&codice=E885&orderBy=C'], []])
})

test('a late response for earlier keys is ignored', async () => {
  const { rete, descrizione, righe } = await apri()
  let lascia!: () => void
  const attesa = new Promise<void>((fatto) => (lascia = fatto))
  rete.strada = (procedi, { query }) => (query.get('desc') === 'a' ? attesa.then(procedi) : procedi())
  await descrizione.setValue('a')
  await descrizione.setValue('alzheimer')
  await vi.waitFor(() => expect(righe()).toHaveLength(1))
  lascia()
  await attesa
  await new Promise((poi) => setTimeout(poi, 20))
  expect(righe()).toHaveLength(1)
})

test.each([
  [0, 'icd92002'],
  [1, 'icd9cm'],
  [2, 'icd92007'],
  [3, 'icd10'],
] as const)('edition %i uses the service %s', async (edizione, servizio) => {
  const { codice, cercate, lette } = await apri(edizione)
  await codice.setValue('2')
  await vi.waitFor(() =>
    expect([...lette(), ...cercate()].map((indirizzo) => indirizzo.split('/')[0])).toEqual([servizio, servizio]),
  )
})

test('an entry of the tree can be chosen at any level, and a level that failed to load can be loaded again', async () => {
  const { rete, vista, lette, tocca } = await apri(3)
  await tocca('Mostra struttura')
  rete.strada = perduta
  await tocca('Sottogruppi di Malattie del sistema circolatorio')
  await vi.waitFor(() => expect(vista.text()).toContain('Riprova'))
  rete.strada = regolare
  await tocca('Riprova')
  await tocca('Malattie ipertensive')
  expect(vista.emitted('scelta')).toEqual([[{ icd: 'I10-I15', descrizione: 'Malattie ipertensive' }]])
  expect(lette()).toEqual(['icd10/tree?node=root', 'icd10/tree?node=IX', 'icd10/tree?node=IX'])
})
