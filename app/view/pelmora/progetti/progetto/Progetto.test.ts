import { expect, test } from 'vitest'
import { apriVideata } from '@prove/schermo'
import { contaTipi, ProgettoController } from './ProgettoController'

const obiettivo = (tipo: string, obiettivi: string | null = 'Camminare') => ({
  id: 1,
  tipo,
  obiettivi,
  dataFormatted: null,
  coloreEsitoFormatted: null,
})

test('kinds are counted in the order in which they come, objectives without a text left out', () => {
  const righe = ['A', 'B', 'A', 'A'].map((tipo) => obiettivo(tipo))
  expect(contaTipi([obiettivo('C', null), ...righe])).toEqual([
    { tipo: 'A', quanti: 3 },
    { tipo: 'B', quanti: 1 },
  ])
})

test('a plan that the operator may not see is not asked for', async () => {
  const { richieste } = await apriVideata(ProgettoController as never, 'S', {}, { permessiPri: 'N', permessiPi: 'N' })
  expect(richieste.map(({ servizio }) => servizio).sort()).toEqual(['portlet/pai/get', 'portlet/programma/get'])
})
