import { expect, test, vi } from 'vitest'
import { livelli } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata, conferma, type Risposte } from '@prove/schermo'
import type { Morse } from './Morse'
import { MorseController } from './MorseController'

const NULLA = { cadute: '0', diagnosi: '0', mobilita: '1', terapia: '0', andatura: '0', statoMentale: '0' }
const TUTTO = { cadute: '25', diagnosi: '15', mobilita: '30', terapia: '20', andatura: '20', statoMentale: '15' }
const busta = (data: unknown) => () => ({ success: true, data })
const caduta = { id: 1, data: '2026-02-01T06:10:00', descrizioneCaduta: 'In bagno' }
const patologia = (id: number, blocco = 'S') => ({ id, stato: 1, tipoBlocco: [{ codice: 1, valore: blocco }] })
const noto = (cadute: object[], patologie: object[]): Risposte => ({
  'eventi/caduteLight/list': busta([{ dataDal: '2025-12-10T00:00:00', cadute }]),
  'anamnesi/patologie/list': busta(patologie),
})
const scrivi = (risposte: Partial<Morse>) => compila<Morse, MorseController>(MorseController, 170, risposte)

test.each([
  [TUTTO, { mobilita: '30', mobilitaAppo: 0 }, '125/125 Rischio di caduta alto'],
  [NULLA, { mobilita: 0, mobilitaAppo: '1' }, '0/125 Rischio di caduta basso'],
  [{ ...TUTTO, mobilita: '2', terapia: '0' }, { mobilita: 0, mobilitaAppo: '2' }, '75/125 Rischio di caduta alto'],
  [{ ...NULLA, mobilita: '15', diagnosi: '15' }, { mobilita: '15', mobilitaAppo: 0 }, '30/125 Rischio di caduta moderato'],
])('%o is saved with a separate field for mobility, and scored', async (risposte, mobilita, totale) => {
  const { schermo, inviate } = await scrivi(risposte)
  expect(inviate).toEqual([
    { servizio: 'skval/morse/new', query: '', corpo: { ...NUOVA, ...risposte, ...mobilita, note: null, scadenza: null } },
  ])
  expect([schermo.dirty, schermo.record]).toMatchObject([false, risposte])
  await vi.waitFor(() => expect(schermo.totali[0]?.valore).toBe(totale))
})

test('the message names each item without an answer, and nothing is sent', async () => {
  const { inviate } = await scrivi({ ...NULLA, mobilita: null, statoMentale: null })
  expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toEqual([
    'DOMANDA_MOBILITANON_COMPILATA',
    'DOMANDA_MORSE_TITOLO6NON_COMPILATA',
  ])
  expect(inviate).toEqual([])
})

const MAI = { 'testate/get': busta([]) }
test.each([
  ['a fall and one pathology', [caduta], [patologia(1)], ['25', '0']],
  ['no fall and two pathologies', [], [patologia(1), patologia(2)], ['0', '15']],
  ['two pathologies, one of them annulled', [], [patologia(1), patologia(2, 'A')], ['0', '0']],
])('the first assessment is prefilled, but not unsaved, after %s', async (_, cadute, patologie, attese) => {
  const { schermo } = await apriVideata(MorseController, 'S', { ...noto(cadute, patologie), ...MAI }, { codVideata: 170 })
  await vi.waitFor(() => expect([schermo.record.cadute, schermo.record.diagnosi]).toEqual(attese))
  expect(schermo.dirty).toBe(false)
  await schermo.nuovo()
  await vi.waitFor(() => expect([schermo.record.cadute, schermo.record.diagnosi]).toEqual(attese))
})

test("answers are prefilled for a new registration, but not for a saved one or a copy, and never replace the user's", async () => {
  const servizi = noto([caduta], [patologia(1), patologia(2)])
  const { schermo, chieste } = await apriVideata(MorseController, 'S', servizi, { codVideata: 170 })
  const lette = (volte: number) =>
    vi.waitFor(() => {
      expect([schermo.cadute.stato, schermo.patologie.stato]).toEqual(['pronta', 'pronta'])
      expect(chieste('anamnesi/patologie/list').length).toBe(volte)
    })
  await lette(1)
  const { data } = schermo.recordTestata!
  const query = Object.fromEntries(chieste('eventi/caduteLight/list')[0]!.query)
  expect(query).toEqual({ idRicovero: '7002', data })
  expect(chieste('anamnesi/patologie/list')[0]!.query.toString()).toBe(
    new URLSearchParams(`idProfilo=11&idRicovero=7002&anamnesi=F&stato=1&stato=3&dataAl=${data}`).toString(),
  )
  const salvate = { ...schermo.originale }
  await schermo.copia()
  await lette(2)
  expect(schermo.record).toEqual({ ...salvate, id: -9999 })
  await schermo.ripristina()
  await lette(3)
  await schermo.nuovo()
  schermo.record.cadute = '0'
  await lette(4)
  expect(schermo.record).toMatchObject({ cadute: '0', diagnosi: '15' })

  schermo.dataOra!.scriviGiorno(new Date(2026, 1, 3))
  await lette(5)
  expect(chieste('eventi/caduteLight/list').at(-1)!.query.get('data')).toMatch(/^2026-02-03/)
  expect(schermo.record.cadute).toBe('0')
})

test.each([
  ['a fall among 40 points', { ...NULLA, cadute: '25', diagnosi: '15' }, true],
  ['walking badly, 25 of 40 points', { ...NULLA, mobilita: '15', andatura: '10', diagnosi: '15' }, true],
  ['55 points that are not about walking', { ...NULLA, diagnosi: '15', terapia: '20', andatura: '20' }, false],
  ['60 points', { ...TUTTO, mobilita: '2', andatura: '0', statoMentale: '0' }, false],
  ['few points', { ...NULLA, andatura: '20' }, false],
])('%s: whether the Tinetti scale is suggested', async (_, risposte, attesa) => {
  const { schermo, pagina } = await apriVideata(MorseController, 'S', {}, { codVideata: 170 })
  await schermo.nuovo()
  Object.assign(schermo.record, risposte)
  void conferma(schermo)
  await vi.waitFor(() => expect([schermo.dirty, schermo.recordTestata?.id]).toEqual([false, schermo.record.id]))
  if (!attesa) return expect(messaggi.scatola).toBeNull()
  await vi.waitFor(() => expect(messaggi.scatola?.righe).toEqual([{ testo: 'COMPILARE_TINETTI' }]))
  messaggi.scatola!.rispondi('yes')
  await vi.waitFor(() => expect(Object.values(livelli.pagine)).toHaveLength(1))
  expect(Object.values(livelli.pagine)[0]!.zelConfig).toMatchObject({
    percorsoVideata: 'VZ.schede.schede.Tinetti.Tinetti',
    codVideata: 5,
    anagraficaExtra: pagina.anagraficaCorrente,
    inScrittura: true,
    progrMorse: schermo.record.id,
  })
})

test('the Tinetti scale is not suggested after the user has left the screen', async () => {
  const { schermo } = await apriVideata(MorseController, 'S', {}, { codVideata: 170 })
  Object.assign(schermo.record, { ...NULLA, cadute: '25', diagnosi: '15' })
  const mostrata = schermo.mostraSalvata(schermo.record.id, new Date(), schermo.registrazione!)
  schermo.destroy()
  await mostrata
  expect(messaggi.scatola).toBeNull()
})
