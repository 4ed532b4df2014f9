import { beforeEach, expect, test, vi } from 'vitest'
import { FormattaData } from '@/std/date'
import { messaggi } from '@/std/messaggi'
import { livelli } from '@/std/livelli'
import { risposte } from '@/view/store/Risposte'
import { senzaRisposta } from '@prove/rete'
import { apriVideata, campoErrato, conferma } from '@prove/schermo'
import { CatetereVenosoController } from './catetereVenoso/CatetereVenosoController'
import { InfezioniController } from './infezioni/InfezioniController'
import { LesioniController } from './lesioni/LesioniController'
import { StomiaController } from './stomia/StomiaController'

beforeEach(() => {
  messaggi.scatola = null
  livelli.pagine = {}
})

const ADESSO = '2026-03-10T10:20:00'
const FINE = new Date(2026, 2, 10)
const nessuno = { 'eventi/catetereVenoso/count': () => ({ success: true, data: { valore: '0' } }) }
const scelte = { sede: 1, catetere: 1, tipoCatetere: 1, dispositivo: 1, calibro: 1 }

test.each([
  [
    'an infection is over since today, as recorded now',
    InfezioniController,
    { dataFine: FINE },
    { dataFine: '2026-03-10T00:00:00', compilatoreModifica: 501, dataModifica: ADESSO },
  ],
  [
    'an infection goes on',
    InfezioniController,
    { note: 'Febbricola' },
    { dataFine: null, compilatoreModifica: null, dataModifica: null },
  ],
  [
    'a stoma was removed today',
    StomiaController,
    { inSitu: 'T', tipo: 1, dataFine: FINE },
    { dataFine: '2026-03-10T00:00:00', compilatoreMod: 501, dataMod: '2026-03-10T00:00:00' },
  ],
  [
    'a venous catheter was removed today',
    CatetereVenosoController,
    { inSitu: 'T', ...scelte, dataRimozione: FINE },
    { dataRimozione: '2026-03-10T00:00:00', compilatoreMod: 501, dataMod: '2026-03-10T00:00:00' },
  ],
])('%s', async (_, Controller, campi, atteso) => {
  const { schermo, richieste } = await apriVideata<InfezioniController>(Controller as typeof InfezioniController, 'S', nessuno)
  await vi.waitFor(() => expect(schermo.puoNuovo).toBe(true))
  await schermo.nuovo()
  Object.assign(schermo.record, campi)
  await conferma(schermo)
  const [salvata] = richieste.filter(({ servizio }) => servizio.endsWith('/new'))
  expect(salvata?.corpo).toMatchObject({ id: -9999, idRicovero: 7002, data: ADESSO, compilatore: 501, ...atteso })
})

test.each([
  ['a stoma with the time of its placement', StomiaController, { inSitu: 'F', dataPosizionamento: FINE, tipo: 1 }],
  [
    'a lesion that is healed',
    LesioniController,
    { posizioneX: 219, posizioneY: 150, sedeLesione: 1, tipo: 403050, dataFine: FINE },
  ],
])('%s is saved once, also after a save without response', async (_, Controller, campi) => {
  const servizi = { 'eventi/stomia/new': senzaRisposta, 'eventi/lesioni/new': senzaRisposta }
  const { schermo, richieste } = await apriVideata<StomiaController>(
    Controller as unknown as typeof StomiaController,
    'S',
    servizi,
  )
  await vi.waitFor(() => expect(schermo.puoNuovo).toBe(true))
  await schermo.nuovo()
  Object.assign(schermo.record, campi, { _tmp_oraPosizionamento: '08:00' })
  await conferma(schermo)
  messaggi.scatola!.rispondi('ok')
  await conferma(schermo)
  expect([richieste.filter(({ servizio }) => servizio.endsWith('/new')).length, schermo.dirty]).toEqual([1, false])
})

test('the earliest end of an infection: its registration, or for a new or an ended one its start', async () => {
  const riga = { id: 9, data: '2026-03-08T10:00:00', dataInizio: '2026-03-01', dataFine: null as string | null }
  const apri = () => apriVideata(InfezioniController, 'S', { 'eventi/infezioni/get': () => ({ success: true, data: [riga] }) })
  const { schermo } = await apri()
  expect(FormattaData(schermo.chiusuraMin)).toBe('08/03/2026')
  await schermo.nuovo()
  expect(schermo.chiusuraMin).toBeNull()
  schermo.record.dataInizio = new Date(2026, 2, 2)
  expect(FormattaData(schermo.chiusuraMin)).toBe('02/03/2026')
  riga.dataFine = '2026-03-05'
  expect(FormattaData((await apri()).schermo.chiusuraMin)).toBe('05/03/2026')
})

test('an infection has no required fields, so an invalid value is reported as such', async () => {
  const { schermo, chieste } = await apriVideata(InfezioniController)
  await schermo.nuovo()
  schermo.campi.add(campoErrato('Non prima del 10/03/2026'))
  await conferma(schermo)
  expect([messaggi.scatola?.righe[0]?.testo, chieste('eventi/infezioni/new')]).toEqual(['Correggere i valori segnalati', []])
})

test('only infections and stomas are sent with the code of the institution', async () => {
  const apri = async (Controller: typeof InfezioniController) => {
    const { schermo } = await apriVideata(Controller)
    return 'codEnte' in schermo.aRecord(schermo.record)
  }
  const eventi = [InfezioniController, StomiaController, CatetereVenosoController] as (typeof InfezioniController)[]
  expect(await Promise.all(eventi.map(apri))).toEqual([true, true, false])
})

test('a stoma whose end is stored in the field for catheters is shown as removed, with date and author', async () => {
  const riga = {
    id: 9,
    data: '2026-02-01T10:00:00',
    inSitu: 'T',
    dataRimozione: '2026-02-20',
    compilatoreMod: 501,
    dataMod: '2026-02-20',
  }
  const { schermo } = await apriVideata(StomiaController, 'S', { 'eventi/stomia/get': () => ({ success: true, data: [riga] }) })
  Object.assign(schermo.recordTestata!, { tipoBlocco: [{ codice: 1, valore: 'C' }] })
  schermo.dopoCarico()
  expect([schermo.record.dataFine, schermo.dirty]).toEqual([new Date(2026, 1, 20), false])
  await vi.waitFor(() => expect(schermo.chiusura).toEqual({ il: '20/02/2026', da: 'Cantù Giada(Infermiere)' }))
})

test('the calibres depend on the type of catheter, and the chosen one stays in the list', async () => {
  const { schermo } = await apriVideata(CatetereVenosoController, 'S', nessuno)
  await vi.waitFor(() => expect(schermo.calibri).not.toBeNull())
  const [centrale, periferico] = await risposte(57, 10)
  const offerti = (catetere: number | null, calibro: number | null = null) => {
    Object.assign(schermo.record, { catetere, calibro })
    return schermo.calibri!.map(({ valore }) => valore).join(', ')
  }
  expect(offerti(null)).toBe('4 Fr, 5 Fr, 7 Fr, 18 G, 20 G, 22 G')
  const quattro = schermo.calibri![0]!.codice as number
  expect(offerti(centrale!.id)).toBe('4 Fr, 5 Fr, 7 Fr')
  expect(offerti(periferico!.id)).toBe('18 G, 20 G, 22 G')
  expect(offerti(periferico!.id, quattro)).toBe('4 Fr, 18 G, 20 G, 22 G')
})
