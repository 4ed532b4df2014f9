import { expect, test, vi } from 'vitest'
import { ListaOspitiMultiController, type BachecaWarning } from './ListaOspitiMultiController'

const ADA = { nominativo: 'RIGHETTI ADA', idRicovero: 7001 }
const UGO = { nominativo: 'MINELLI UGO', idRicovero: 7002 }

test('a hidden resident stays hidden while the board loads other days and places', async () => {
  const bacheca: BachecaWarning = {
    parametri: [
      { boxLabel: 'ACCERTAMENTI', inputValue: 'A' },
      { boxLabel: 'ALVO', name: 10, inputValue: 'V' },
      { boxLabel: 'BMI', name: 1220, inputValue: 'V' },
    ],
    soloWarning: 'F',
    provvedimenti: 'T',
    caricaTutti: vi.fn(),
    caricaSede: vi.fn(),
  }
  const c = new ListaOspitiMultiController({ bacheca })
  c.mostraOspiti([ADA, UGO])
  c.mostrati = [ADA]
  expect(c.listaParametri).toBe('')

  c.scelti = ['A', 'V,10']
  c.applicaFiltri()
  expect(c.listaParametri).toBe('A;V,10;')
  expect(bacheca.caricaTutti).toHaveBeenCalledOnce()
  Object.assign(c.filtri.record, { sede: 2, reparto: 201 })
  c.filtri.applica()
  expect(bacheca.caricaSede).toHaveBeenCalledExactlyOnceWith(2, 201)

  c.mostraOspiti([UGO])
  expect(c.mostrato(UGO.idRicovero)).toBe(false)
  c.mostrati = [UGO]
  expect(c.mostrato(UGO.idRicovero)).toBe(true)
})
