import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { opzioniConsegna } from './opzioni'
import OpzioniConsegna from './OpzioniConsegna.vue'
import StatoConsegna from './StatoConsegna.vue'

test.each([
  [null, ''],
  [{ idConsegna: '' as const, letta: false }, ''],
  [{ idConsegna: 3, letta: false }, 'VZ_CONSEGNA_NON_LETTA'],
  [{ idConsegna: 3, letta: true }, 'VZ_CONSEGNA_LETTA'],
])('the state of a handover, %j: %s', (stato, testo) => {
  expect(mount(StatoConsegna, { props: { stato } }).text()).toBe(testo)
})

const sue = { filtriPerson: () => [{ name: 'diario', label: 'DIARIO' }] }
test.each([
  [{}, ['DA_EVIDENZIARE']],
  [{ ...sue, showAllegati: true }, ['DIARIO', 'ALLEGATI', 'DA_EVIDENZIARE']],
  [{ ...sue, campiNascosti: ['eventoEvidenzia'] }, ['DIARIO']],
  [{ ...sue, hideFiltriBase: true }, ['DIARIO']],
  [{ hideFiltriBase: true }, []],
])('the options of a handover depend on its screen, case %#', (parametri, attese) => {
  const vista = mount(OpzioniConsegna, { props: { opzioni: opzioniConsegna(parametri) } })
  expect(vista.findAll('[role=checkbox]').map((opzione) => opzione.text())).toEqual(attese)
})
