import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { comeCollega } from '@prove/accedi'
import { senzaRisposta } from '@prove/rete'
import { apriVideata, conferma, type Risposte } from '@prove/schermo'
import type { ControllerDiagnosi } from './ControllerDiagnosi'
import Diagnosi from './Diagnosi.vue'
import { DiagnosiAccertataController } from './DiagnosiAccertataController'
import { DiagnosiIngressoController } from './DiagnosiIngressoController'

const ANEMIA = { icd: '285.9', descrizione: 'Anemia', icpc: 'B82' }
const IPERTENSIONE = { icd: '401.1', descrizione: 'Ipertensione arteriosa essenziale', icpc: 'K86' }

async function nuova(Classe: new (zelConfig: never) => ControllerDiagnosi, risposte: Risposte = {}) {
  const aperta = await apriVideata(Classe, 'S', risposte)
  await aperta.schermo.nuovo()
  const { schermo } = aperta
  const principali = () => schermo.record.diagnosi.map(({ principale }) => principale).join('')
  return { ...aperta, principali, codici: () => schermo.record.diagnosi.map(({ icd9 }) => icd9) }
}

test.each([
  ['an admission diagnosis', DiagnosiIngressoController, 'ingresso', 'diagnosiDet', 'idDiagnosiIn'],
  ['a confirmed diagnosis', DiagnosiAccertataController, 'accertata', 'diagnosiAccDet', 'idDiagnosiAcc'],
] as const)('%s is sent with its prefilled diagnoses and the new ones', async (_, Classe, servizio, righe, registrazione) => {
  const { schermo, codici, chieste } = await nuova(Classe)
  const iniziali = codici()
  expect(iniziali.length).toBeGreaterThan(0)
  expect(schermo.record.note).toContain('.')
  await schermo.aggiungi(ANEMIA)
  schermo.cambiaPrincipale(schermo.record.diagnosi.at(-1)!)
  await conferma(schermo)
  expect(chieste(`diagnosi/${servizio}/new`).map(({ corpo }) => corpo)).toEqual([
    {
      id: -9999,
      note: expect.any(String),
      idRicovero: 7002,
      compilatore: 501,
      data: '2026-03-10T10:20:00',
      [righe]: [...iniziali, '285.9'].map((icd9, i) => ({
        icd9,
        icpc: expect.any(String),
        icpcDescrizione: expect.any(String),
        principale: icd9 === '285.9' ? 'T' : 'F',
        ordine: i + 1,
        id: '-9999',
        [registrazione]: '-9999',
      })),
    },
  ])
  expect([schermo.dirty, schermo.bloccato]).toEqual([false, true])
})

test.each([
  ['from the beginning: the user is told once, and it stays empty', true, null, 1],
  ['only at the confirm: it stays as it was', false, 'Caduta in casa', 0],
])('the note of the admission fails to load %s', async (_, subito, nota, dette) => {
  let rifiutata = subito
  const { schermo, chieste } = await nuova(DiagnosiIngressoController, {
    'diagnosi/ingressonote/get': () =>
      rifiutata ? { success: false, message: 'Sospeso' } : { success: true, data: [{ note: 'Caduta in casa' }] },
  })
  const scatole = () => (messaggi.scatola ? 1 + messaggi.inCoda.length : 0)
  expect(scatole()).toBe(dette)
  messaggi.scatola?.rispondi('ok')
  rifiutata = true
  await schermo.aggiungi(ANEMIA)
  await conferma(schermo)
  expect([scatole(), chieste('diagnosi/ingresso/new').map(({ corpo }) => (corpo as { note: unknown }).note)]).toEqual([0, [nota]])
})

test.each([
  ['an admission diagnosis', DiagnosiIngressoController, 'diagnosi/ingresso/new'],
  ['a confirmed diagnosis', DiagnosiAccertataController, 'diagnosi/accertata/new'],
] as const)('%s is merged with what a colleague has written meanwhile', async (_, Classe, crea) => {
  const { schermo, backend, codici, chieste } = await nuova(Classe)
  mount(Diagnosi, { props: { c: schermo } })
  const [, ...prima] = codici()
  const sue = [...schermo.record.diagnosi, { icd9: '332.0', icpc: 'N87', principale: 'F' }]
  const diagnosiDet = sue.map(({ icd9, icpc, principale }, i) => ({
    ...{ id: '-9999', idDiagnosiIn: '-9999', ordine: i + 1 },
    ...{ icd9, icpc, principale },
  }))
  const sua = { id: -9999, idRicovero: 7002, compilatore: 509, data: '2026-03-10T10:19:00', note: 'Rivista', diagnosiDet }
  expect(await comeCollega({ backend })('diagnosi/ingresso/new', {}, sua)).toMatchObject({ success: true })

  schermo.rimuovi(schermo.record.diagnosi[0]!)
  await schermo.aggiungi(ANEMIA)
  schermo.cambiaPrincipale(schermo.record.diagnosi.at(-1)!)
  const confermata = conferma(schermo)
  const dette = () => messaggi.scatola?.righe.map(({ testo }) => testo)
  const laSua = /^diagnosi: [^,]+ \(principale\), [^(]+, Paralisi agitante – qui resta: /
  await vi.waitFor(() => expect(dette()).toContainEqual(expect.stringMatching(laSua)))
  messaggi.scatola!.rispondi('ok')
  await confermata
  expect([codici(), schermo.record.note]).toEqual([[...prima, '332.0', ANEMIA.icd], 'Rivista'])
  expect(chieste(crea)).toEqual([])
  await conferma(schermo)
  expect(chieste(crea)).toHaveLength(1)
})

const annullate = [{ icd9: '285.9', principale: 'T', deletedData: '2026-03-10T10:20:00' }]
test.each([
  ['an admission diagnosis', DiagnosiIngressoController],
  ['a confirmed diagnosis', DiagnosiAccertataController],
] as const)('after an annulment %s is prefilled from the registration before the annulled one', async (_, Classe) => {
  const { schermo, codici } = await nuova(Classe, { 'portlet/diagnosidet/list': () => ({ success: true, data: annullate }) })
  const prima = codici()
  schermo.record.diagnosi = []
  await schermo.aggiungi(ANEMIA)
  await conferma(schermo)
  const annullata = schermo.annulla()
  await vi.waitFor(() => expect(messaggi.scatola).toBeTruthy())
  messaggi.scatola!.rispondi('yes')
  await annullata
  expect([codici(), schermo.annullamento]).toEqual([['285.9'], expect.stringContaining('ANNULLATO')])
  await schermo.nuovo()
  expect([prima.length > 0, codici()]).toEqual([true, prima])
})

test('if the registration that a diagnosis was prefilled from is annulled, the user is told before the save', async () => {
  const { schermo, backend, codici, chieste } = await nuova(DiagnosiIngressoController)
  mount(Diagnosi, { props: { c: schermo } })
  const lei = comeCollega({ backend })
  const diagnosiDet = [{ id: '-9999', idDiagnosiIn: '-9999', ordine: 1, icd9: '332.0', icpc: 'N87', principale: 'T' }]
  const sua = { id: -9999, idRicovero: 7002, compilatore: 509, data: '2026-03-10T10:10:00', note: 'Sua', diagnosiDet }
  const { id } = (await lei('diagnosi/ingresso/new', {}, sua)).data
  await schermo.ripristina()
  await schermo.nuovo()
  await schermo.aggiungi(ANEMIA)
  await conferma(schermo)
  await schermo.naviga('destra')
  await schermo.nuovo()
  expect(codici()).toEqual(['332.0'])

  await lei('diagnosi/ingresso/delete', { id })
  const confermata = conferma(schermo)
  await vi.waitFor(() => expect(messaggi.scatola).toBeTruthy())
  messaggi.scatola!.rispondi('ok')
  await confermata
  expect([codici(), chieste('diagnosi/ingresso/new').length]).toEqual([['332.0', ANEMIA.icd], 1])
})

test('the first diagnosis is the main one until another one is chosen', async () => {
  const { schermo, principali } = await nuova(DiagnosiIngressoController)
  for (const riga of [...schermo.record.diagnosi]) schermo.rimuovi(riga)
  await schermo.aggiungi(ANEMIA)
  await schermo.aggiungi(IPERTENSIONE)
  expect(principali()).toBe('TF')
  schermo.cambiaPrincipale(schermo.record.diagnosi[1]!)
  expect(principali()).toBe('FT')
})

test.each([
  ['no diagnosis', [], 'NO_DIAGNOSI'],
  ['none that is the main one', ['F', 'F'], 'NO_DIAGNOSI_PRINCIPALE'],
  ['two main ones', ['T', null], 'Scegliere una sola diagnosi principale'],
] as const)('with %s nothing is sent', async (_, principali, errore) => {
  const { schermo, chieste } = await nuova(DiagnosiIngressoController)
  schermo.record.diagnosi = principali.map((principale) => ({ icd9: '285.9', principale }))
  await conferma(schermo)
  expect([chieste('diagnosi/ingresso/new').length, messaggi.scatola?.righe[0]?.testo]).toEqual([0, errore])
})

test('a diagnosis that is changed after a save without response replaces the saved one', async () => {
  const risposte: Risposte = { 'diagnosi/ingresso/new': senzaRisposta }
  const { schermo, codici, chieste, richieste } = await nuova(DiagnosiIngressoController, risposte)
  schermo.record.note = 'Astenia'
  await conferma(schermo)
  delete risposte['diagnosi/ingresso/new']
  await schermo.aggiungi(ANEMIA)
  await schermo.conferma()
  expect([chieste('diagnosi/ingresso/new').length, schermo.dirty, codici().at(-1)]).toEqual([2, false, '285.9'])
  // Diagnoses can't be updated: the one that the first save has created is annulled.
  expect(chieste('diagnosi/ingresso/delete')).toHaveLength(1)
  expect(richieste.filter(({ servizio }) => servizio.endsWith('update'))).toEqual([])
})

test('without the note of the admission no new registration can be started, as it would lose the note', async () => {
  const { schermo } = await nuova(DiagnosiIngressoController, {
    'diagnosi/ingressonote/get': () => Promise.reject(new TypeError('Failed to fetch')),
  })
  await vi.waitFor(() => expect([schermo.nuova, messaggi.scatola !== null]).toEqual([false, true]))
})

test('if diagnoses are shown with ICPC codes, one chosen by its ICD code gets its ICPC code', async () => {
  const { schermo } = await nuova(DiagnosiIngressoController)
  await schermo.serve('edizione ICD')
  schermo.impostazioni = { icpc: 'T' }
  await schermo.aggiungi({ icd: '331.0', descrizione: 'Malattia di Alzheimer' })
  expect(schermo.record.diagnosi.at(-1)).toMatchObject({ icd9: '331.0', icpc: 'P70' })
})
