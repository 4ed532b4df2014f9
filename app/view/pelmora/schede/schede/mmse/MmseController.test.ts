import { expect, test, vi } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata, conferma, type Risposte } from '@prove/schermo'
import { MMSE, type Mmse } from './Mmse'
import { MmseController } from './MmseController'

const MASSIMI = Object.fromEntries(MMSE.flatMap(({ domande }) => domande.map((d) => [d.name, d.itemsCfg.at(-1)!.zelInputValue])))
const VUOTE = Object.fromEntries(Object.keys(MASSIMI).map((voce) => [voce, null]))
const DISEGNO = 'data:image/png;base64,iVBORw0KGgo='

const apri = (servizi?: Risposte) => apriVideata(MmseController, 'S', servizi, { codVideata: 4 })
const scrivi = (risposte: Partial<Mmse>, servizi?: Risposte) =>
  compila<Mmse, MmseController>(MmseController, 4, risposte, servizi)

test.each<[string, number, Partial<Mmse>, number, string, string]>([
  ['every answer at its best', 0, MASSIMI, 30, '30', 'Nessun decadimento cognitivo'],
  ['24 without correction', 0, { ...MASSIMI, attenzione: '0', frase: '0' }, 24, '24', 'Nessun decadimento cognitivo'],
  ['25 less 1.6, rounded up for its meaning', -1.6, { ...MASSIMI, spazio: '0' }, 25, '23.4', 'Nessun decadimento cognitivo'],
  ['19 less 1.6', -1.6, { ...MASSIMI, attenzione: '0', spazio: '0', frase: '0' }, 19, '17.4', 'Decadimento cognitivo lieve'],
  ['a resident whose schooling is not known', -999, MASSIMI, 30, 'MESSAGGIO_PUNTEGGIO_COMPLESSIVO', ''],
  ['a test that was not finished', 2.2, { ...VUOTE, spazio: '3', nonSomministrabile: 'T' }, 3, '-', 'Non somministrabile'],
])('%s', async (_, fattore, risposte, totale, corretto, fascia) => {
  const servizi = { 'anagrafica/fattorecorrezione': () => ({ success: true, data: fattore }) }
  const { schermo, inviate } = await scrivi(risposte, servizi)
  const mmse = { nonSomministrabile: 'F', note: null, ...NUOVA, ...risposte, id: '-9999', punteggioMassimo: totale }
  expect(inviate).toEqual([{ servizio: 'skval/mmse/registra', query: 'mobile=true', corpo: { mmse } }])
  await vi.waitFor(() => expect(schermo.totali.map(({ valore }) => valore)).toEqual([`${totale}/30`, corretto, fascia]))
  expect([schermo.dirty, schermo.totaliVisibili]).toEqual([false, true])
})

test('a missing answer on recall is asked about before it counts as 0, but not again when the note is corrected', async () => {
  const { schermo, inviate, domanda, chieste } = await compila<Mmse, MmseController>(
    MmseController,
    4,
    { ...MASSIMI, richiamo: null },
    {},
    'yes',
  )
  expect(domanda).toEqual(['Senza risposta, conta 0:', 'MMSE_DOMANDA6', 'Registrare lo stesso?'])
  expect(inviate).toMatchObject([{ corpo: { mmse: { richiamo: null, punteggioMassimo: 27 } } }])
  schermo.record.note = 'Stanca'
  await conferma(schermo)
  expect([messaggi.scatola, chieste('skval/mmse/registra').length]).toEqual([null, 2])
})

test('without a test the score is not corrected', async () => {
  const servizi = { 'testate/get': () => ({ success: true, data: [] }) }
  const { schermo } = await apri({ ...servizi, 'anagrafica/fattorecorrezione': () => ({ success: true, data: -1.6 }) })
  await vi.waitFor(() => expect(schermo.fattoreCorrezione).toBe(-1.6))
  expect(schermo.totali.map(({ valore }) => valore)).toEqual(['0/30', '-', ''])
})

test.each<[Partial<Mmse>, string[]]>([
  [{ spazio: null }, ['MSG_CAMPI_ORIENTAMENTO']],
  [{ memoriaTent: null }, ['MSG_CAMPI_MEMORIA']],
  [{ attenzione: null, frase: null, copiaDisegno: null }, ['MSG_CAMPI_ATTENZIONE', 'MSG_CAMPI_LINGUA']],
  [VUOTE, ['MSG_CAMPI_ORIENTAMENTO', 'MSG_CAMPI_MEMORIA', 'MSG_CAMPI_ATTENZIONE', 'MSG_CAMPI_LINGUA']],
])('the message names each incomplete section, and nothing is sent: %o', async (mancanti, testi) => {
  const { inviate } = await scrivi({ ...MASSIMI, ...mancanti })
  expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toEqual(testi)
  expect(inviate).toEqual([])
})

test('the correction of the score is for the date on screen, even if an earlier response arrives late', async () => {
  const attese: (() => void)[] = []
  const fattori = [0.5, -1.5]
  const { schermo, chieste } = await apri()
  const { data } = schermo.recordTestata!
  expect(chieste('anagrafica/fattorecorrezione').at(-1)!.query.get('data')).toBe(data)
  vi.stubGlobal('fetch', async () => {
    const fattore = fattori.shift()
    await new Promise<void>((vai) => attese.push(vai))
    return Response.json({ success: true, data: fattore })
  })
  const [prima, dopo] = [schermo.caricaFattoreCorrezione(), schermo.caricaFattoreCorrezione()]
  await vi.waitFor(() => expect(attese).toHaveLength(2))
  attese[1]!()
  await dopo
  attese[0]!()
  await prima
  expect(schermo.fattoreCorrezione).toBe(-1.5)
})

test('a drawing is sent only with the registration that it was made for', async () => {
  const { schermo, chieste } = await apri()
  await schermo.nuovo()
  schermo.record._tmp_disegno = DISEGNO
  await schermo.ripristina()
  await schermo.nuovo()
  Object.assign(schermo.record, MASSIMI)
  await conferma(schermo)
  expect(chieste('skval/mmse/registra').at(-1)!.corpo).not.toHaveProperty('allegato')
  expect([schermo.idDisegno, schermo.disegnabile]).toEqual([null, false])

  await schermo.copia()
  expect(schermo.disegnabile).toBe(true)
  schermo.record._tmp_disegno = DISEGNO
  await conferma(schermo)
  expect(chieste('skval/mmse/registra').at(-1)!.corpo).toMatchObject({
    allegato: {
      id: -9999,
      compilatore: 501,
      idRicovero: 7002,
      nomeFile: 'ABRAMI BRUNO_10-03-2026.png',
      idTestata: -9999,
      tipo: '3A',
      base64: 'iVBORw0KGgo=',
    },
  })
  await vi.waitFor(() => expect(schermo.idDisegno).toEqual(expect.any(Number)))
  expect(schermo.disegnabile).toBe(false)
})

test('a drawing is shown to everybody who may see the test, also to a colleague', async () => {
  const { schermo } = await apri()
  await schermo.nuovo()
  Object.assign(schermo.record, { ...MASSIMI, _tmp_disegno: DISEGNO })
  await conferma(schermo)
  ZEL.moduli.modulo49.operatore!.id = 509
  await schermo.aggiornaStore()
  await vi.waitFor(() => expect(schermo.idDisegno).toEqual(expect.any(Number)))
})

test.each([
  ['is not sent again with a later correction', { note: 'Senza occhiali' }, 0],
  ['is replaced by another one, together with its registration', { _tmp_disegno: 'data:image/png;base64,AAAA' }, 1],
])('a drawing whose save got no response %s', async (_, cambiato, annullate) => {
  let perso = true
  const { schermo, chieste } = await apri({
    'skval/mmse/registra': async (procedi) => {
      const risposta = (await procedi()).json()
      if (perso) throw new TypeError('Failed to fetch')
      return risposta
    },
  })
  await schermo.nuovo()
  Object.assign(schermo.record, { ...MASSIMI, _tmp_disegno: DISEGNO })
  await conferma(schermo)
  perso = false
  Object.assign(schermo.record, cambiato)
  await conferma(schermo)
  const [primo, secondo] = chieste('skval/mmse/registra').map(({ corpo }) => corpo)
  expect(primo).toHaveProperty('allegato')
  expect(secondo).toMatchObject({ mmse: { id: annullate ? '-9999' : String(schermo.record.id) } })
  expect([chieste('skval/mmse/delete').length, 'allegato' in (secondo as object)]).toEqual([annullate, annullate > 0])
})
