import { expect, test } from 'vitest'
import { SelTipologiaController } from './SelTipologiaController'

const cbStore = [
  { id: 41, idProfiloQim: 11, descProfiloQim: 'Anziani' },
  { id: 42, idProfiloQim: 12, descProfiloQim: 'Diurno' },
]
const servizi = [4, 7].map((codice) => ({ codice, valore: `Servizio ${codice}` }))
const UNA_SEDE = '1,10;Sud,Blu\n1,11;Sud,Verde'
const DUE_SEDI = '1,10;Sud,Blu\n2,20;Nord,Oro\n1,11;Altra,Verde'

function scegli(scelte: object, gesti: Partial<SelTipologiaController> = {}) {
  const c = new SelTipologiaController({ cbStore, filtroMedici: false, ...scelte })
  c.init()
  return Object.assign(c, gesti).scelta
}

test.each([
  ['the only site stands chosen with all its wards', UNA_SEDE, {}, '1,10;1,11;'],
  ['one ward', UNA_SEDE, { reparto: '11' }, '1,11'],
  ['no site', DUE_SEDI, {}, ''],
  ['the only ward of the site picked', DUE_SEDI, { sede: '2' }, '2,20'],
  ['a site whose lines are apart', DUE_SEDI, { sede: '1' }, '1,10;1,11;'],
  ['nothing is asked', undefined, {}, undefined],
])('site and wards: %s', (_, elencoReparti, gesti, sedeRep) => {
  expect(scegli({ elencoReparti }, gesti).sedeRep).toBe(sedeRep)
})

test.each([
  ['all at first', servizi, {}, ',4,,7,'],
  ['in their own order', servizi, { serviziScelti: [7, 4] }, ',4,,7,'],
  ['none', servizi, { tuttiServizi: false }, ''],
  ['there are none', [], {}, undefined],
])('services: %s', (_, offerti, gesti, filtroServiziQim) => {
  expect(scegli({ servizi: offerti }, gesti).filtroServiziQim).toBe(filtroServiziQim)
})

test.each([
  [false, false],
  [-1, true],
  [3, true],
])("doctors' filter %s", (filtroMedici, filtroMedicoAttivo) => {
  expect(scegli({ filtroMedici })).toMatchObject({ filtroMedico: filtroMedici, filtroMedicoAttivo, idProfiloPwdDeQim: 41 })
})
