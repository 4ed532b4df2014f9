import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { apriVideata } from '@prove/schermo'
import Obiettivi from './Obiettivi.vue'
import { contaTipi, ProgettoController, type Obiettivo } from './ProgettoController'

const obiettivo = (tipo: string, obiettivi: string | null = 'Camminare') => ({
  id: 1,
  tipo,
  obiettivi,
  dataFormatted: null,
  coloreEsitoFormatted: null,
})

test('objectives are counted by type, in the order of the list, without those that have no text', () => {
  const righe = ['A', 'B', 'A', 'A'].map((tipo) => obiettivo(tipo))
  expect(contaTipi([obiettivo('C', null), ...righe])).toEqual([
    { tipo: 'A', quanti: 3 },
    { tipo: 'B', quanti: 1 },
  ])
})

test('a tap on a type selects its last objective, and scrolls to it', async () => {
  const righe = ['A', 'B', 'A', 'A', 'B'].map((tipo, i) => obiettivo(tipo, `Obiettivo ${i}`))
  const fonte = new FonteElenco<Obiettivo>(async () => righe)
  await fonte.aggiornaStore()
  const vista = mount(Obiettivi, { props: { fonte } })
  const mostra = vi.spyOn(Element.prototype, 'scrollIntoView')
  await vista.get('button').trigger('click')
  const scelti = vista.findAll('.scelta')
  expect(scelti.map((riga) => riga.text())).toEqual([expect.stringContaining('Obiettivo 3')])
  expect(mostra.mock.contexts).toEqual([scelti[0]!.element])
})

test('a plan is not requested if the operator may not see it', async () => {
  const { richieste } = await apriVideata(ProgettoController as never, 'S', {}, { permessiPri: 'N', permessiPi: 'N' })
  expect(richieste.map(({ servizio }) => servizio).sort()).toEqual(['portlet/pai/get', 'portlet/programma/get'])
})
