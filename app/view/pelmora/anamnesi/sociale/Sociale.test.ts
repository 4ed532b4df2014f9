import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import { controlla } from '@/view/zel-utils/videata/ZELViewController'
import { provaRiconferma, RICONFERME } from '@prove/riconferma'
import { apriVideata, conferma, type Risposte } from '@prove/schermo'
import { leggiFamiliari } from './Familiare'
import { InsFamiliareController } from './InsFamiliareController'
import { SocialeController } from './SocialeController'

beforeEach(() => {
  messaggi.scatola = null
})

const SALVATA = {
  id: 9,
  data: '2026-03-01T10:00:00',
  notePortlet: null,
  dettagli: [
    { id: 71, codRisposta: 114050, note: 'Vive sola' },
    { id: 73, codRisposta: 114053, note: 'Andava a ballare' },
  ],
}
const apri = (altre: Risposte = {}) =>
  apriVideata(SocialeController, 'S', { 'anamnesi/sociale/get': () => ({ success: true, data: [SALVATA] }), ...altre })
const comuni = { compilatore: 501, codEnte: 20, descrizione: '', idRicovero: 7002 }

test('answers go with the ids that belong to their registration; those to questions of the past stay with it', async () => {
  const { schermo, chieste } = await apri()
  Object.assign(ZEL.parametriGenerali, { codEnte: 20 })
  schermo.record._tmp_memo_114051 = 'Pensione minima'
  await conferma(schermo)
  const [update] = chieste('anamnesi/sociale/update')
  const { data } = update!.corpo as { data: string }
  expect(update!.query.toString()).toBe('idTabella=4')
  expect(update!.corpo).toMatchObject({
    id: 9,
    dettagli: [
      { id: 71, codRisposta: 114050, note: 'Vive sola', data, ...comuni },
      { codRisposta: 114051, note: 'Pensione minima', data, ...comuni },
      { codRisposta: 114052, note: null, data, ...comuni },
      { id: 73, codRisposta: 114053, note: 'Andava a ballare', data, ...comuni },
    ],
  })
})

test.each(['copia', 'nuovo'] as const)('after "%s" no answer has an id yet', async (comando) => {
  const { schermo, chieste } = await apri()
  await schermo[comando]()
  schermo.record.notePortlet = 'Nuova valutazione'
  await conferma(schermo)
  const { dettagli } = chieste('anamnesi/sociale/new')[0]!.corpo as { dettagli: object[] }
  expect(dettagli.map((dettaglio) => 'id' in dettaglio)).toEqual([false, false, false])
})

test('whoever joins the household has one name and what was put right, and joins once', async () => {
  const persone = ['ROSSI ANNA | Figlia | Via Verdi 12 | 333', 'ROSSI UGO|Figlio']
  const salvati: object[] = []
  const { chieste } = await apri({
    'anagrafica/personariferimento/cbox': () => ({ success: true, data: persone.map((valore) => ({ valore })) }),
    'anamnesi/sociale/familiari/list': () => ({ success: true, data: salvati }),
    'anamnesi/sociale/familiari/new': () => {
      salvati.push({ id: 5, ...(chieste('anamnesi/sociale/familiari/new').at(-1)!.corpo as object) })
      return Promise.reject(new TypeError('Failed to fetch'))
    },
  })
  let c!: InsFamiliareController
  mount({ setup: () => ((c = controlla(InsFamiliareController, { idRicovero: 7002, nucleo: [] })), () => null) })
  await vi.waitFor(() => expect(c.persone).toHaveLength(2))
  const scegli = (persona: number) => {
    c.record.persona = persona
    c.suCambio('persona')
  }
  scegli(0)
  expect(c.record).toMatchObject({ grado: 'Figlia', domicilio: 'Via Verdi 12', telefono: '333' })
  scegli(1)
  c.record.grado = 'Genero'
  expect([await c.conferma(), await c.conferma()]).toEqual([false, true])
  expect(chieste('anamnesi/sociale/familiari/new').map(({ corpo }) => corpo)).toEqual([
    { nominativo: 'ROSSI UGO', grado: 'Genero', domicilio: null, telefono: null, idRicovero: 7002 },
  ])
})

test.each(RICONFERME)('a member of the household whose save got no answer is confirmed again %s', async (_, caso) => {
  const aperta = await apriVideata(SocialeController)
  const nucleo = (await leggiFamiliari(7002))!
  let c!: InsFamiliareController
  mount({ setup: () => ((c = controlla(InsFamiliareController, { idRicovero: 7002, nucleo })), () => null) })
  Object.assign(c.record, { nominativo: 'ROSSI UGO', grado: 'Figlio' })
  await provaRiconferma(aperta, caso, {
    crea: 'anamnesi/sociale/familiari/new',
    altra: { idRicovero: 7002, nominativo: 'ROSSI ANNA' },
    elenco: ['anamnesi/sociale/familiari/list', { idRicovero: 7002 }],
    conferma: () => c.conferma(),
    correggi: () => (c.record.grado = 'Genero'),
    dice: ({ nominativo, grado }) => `${nominativo} ${grado}`,
    voci: ['ROSSI UGO Figlio', 'ROSSI UGO Genero', 'ROSSI ANNA undefined'],
  })
})
