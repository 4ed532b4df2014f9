import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { messaggi } from '@/std/messaggi'
import Mostrato from '@/view/zel-utils/campi/Mostrato.vue'
import ZelForm from '@/view/zel-utils/modulo/ZelForm.vue'
import { comeCollega } from '@prove/accedi'
import { compila, NUOVA } from '@prove/compila'
import { apriVideata, conferma } from '@prove/schermo'
import type { Bprs } from './Bprs'
import { BprsController } from './BprsController'
import IcdBprs from './IcdBprs.vue'

/** All items with the same rating, some without any. */
const item = (voto: number, ...senza: number[]): Partial<Bprs> =>
  Object.fromEntries(Array.from({ length: 24 }, (_, i) => [`item${i + 1}`, senza.includes(i + 1) ? null : voto]))
const diagnosi = (...codici: string[]) => codici.map((extra) => ({ extra, valore: `Diagnosi ${extra}` }))
const ALTRO = {
  scolarita: null,
  statoCivile: null,
  diagnosiDSMIII: null,
  diagnosiDSMIV: null,
  nrSettimane: null,
  intFreqGravSintomi: null,
  note: null,
}
const scrivi = (risposte: Partial<Bprs>) => compila<Bprs, BprsController>(BprsController, 177, risposte)

test.each([
  ['a registration in which no item was assessed', item(0), item(0)],
  [
    'a registration with every field',
    {
      ...item(7),
      scolarita: 3,
      diagnosiDSMIV: 'Disturbo bipolare',
      icdListFormatted: diagnosi('401.1', '331.0'),
      sorgentiIntervista: ';2;;4;',
      difficoltaValutazione: '',
      nrSettimane: 2,
    },
    { ...item(7), scolarita: 3, diagnosiDSMIV: 'Disturbo bipolare', diagnosiICD: ';401.1;;331.0;', sorgentiIntervista: ';2;;4;', nrSettimane: 2 }, // prettier-ignore
  ],
])('%s can be saved, and multiple choices without an answer are left out', async (_, risposte, atteso) => {
  const { schermo, inviate } = await scrivi(risposte)
  expect(inviate).toEqual([{ servizio: 'skval/bprs/new', query: 'mobile=true', corpo: { ...NUOVA, ...ALTRO, ...atteso } }])
  const codici = (risposte as Partial<Bprs>).icdListFormatted?.map(({ extra }) => extra) ?? []
  expect(schermo.record.icdListFormatted.map(({ extra }) => extra)).toEqual(codici)
  expect([schermo.dirty, schermo.record.sorgentiIntervista, schermo.totali]).toEqual([
    false,
    (risposte as Partial<Bprs>).sorgentiIntervista ?? null,
    [],
  ])
})

test('one message names all items without a rating', async () => {
  const { inviate } = await scrivi(item(1, 2, 6))
  expect([inviate, messaggi.scatola?.righe]).toEqual([[], [{ testo: 'MSG_CAMPI_OBBLIGATORI: BPRS_ITEM_2, BPRS_ITEM_6' }]])
})

test('a copy keeps the coded diagnoses, a new registration has none', async () => {
  const { schermo, chieste } = await apriVideata(BprsController, 'S', {}, { codVideata: 177 })
  const { diagnosiICD } = schermo.registrazione!
  expect(diagnosiICD).not.toBe('')
  await schermo.copia()
  await conferma(schermo)
  expect(chieste('skval/bprs/new')).toMatchObject([{ corpo: { diagnosiICD } }])
  await schermo.nuovo()
  expect(schermo.record.icdListFormatted).toEqual([])
})

test('if a colleague has changed the coded diagnoses, the user is told before a save', async () => {
  const aperta = await apriVideata(BprsController, 'S', {}, { codVideata: 177 })
  const { schermo, chieste } = aperta
  const inParole = (scelte: Bprs['icdListFormatted']) => scelte.map(({ extra }) => extra).join(', ')
  const campo = () => h(Mostrato, { name: 'icdListFormatted', label: 'Diagnosi', inParole })
  mount(ZelForm, { props: { controller: schermo as never }, slots: { default: campo } })
  const collega = comeCollega(aperta)
  const [{ icdListFormatted: _, ...letta }] = (await collega('skval/bprs/get', { id: schermo.record.id! })).data
  expect(await collega('skval/bprs/update', {}, { ...letta, diagnosiICD: ';486;' })).toMatchObject({ success: true })
  schermo.record.note = 'Più serena'
  void schermo.conferma()
  await vi.waitFor(() => expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toContain('Diagnosi: 486'))
  expect(chieste('skval/bprs/update')).toEqual([])
})

async function apriDiagnosi(bloccato: boolean, risposta: object = { success: true, data: diagnosi('A', 'B') }) {
  vi.stubGlobal('fetch', async () => Response.json(risposta))
  // "Z" was chosen earlier, but the resident no longer has this diagnosis.
  const finestra = mount(IcdBprs, { props: { idRicovero: 7002, scelte: diagnosi('B', 'Z'), bloccato } })
  await vi.waitFor(() => expect(finestra.find('[aria-busy=true]').exists()).toBe(false))
  const salva = finestra.findAll('button').find((b) => b.text() === 'SALVA')!
  return { finestra, salva, righe: () => finestra.findAll('li').map((riga) => riga.text()) }
}

test('diagnoses chosen before are ticked, and the ticked ones are returned in the order of the list', async () => {
  const { finestra, salva } = await apriDiagnosi(false)
  const spunte = finestra.findAll('li [role=checkbox]')
  expect(spunte.map((s) => s.attributes('aria-checked'))).toEqual(['false', 'true', 'true'])
  await spunte[0]!.trigger('click')
  await spunte[2]!.trigger('click')
  await salva.trigger('click')
  expect(finestra.emitted('conferma')).toEqual([[diagnosi('A', 'B')]])
})

test.each([
  ['of a saved registration', true, undefined],
  ['that failed to load', false, { success: false, message: 'Archivio non disponibile' }],
])('diagnoses %s cannot be chosen', async (_, bloccato, risposta) => {
  const { finestra, salva } = await apriDiagnosi(bloccato, risposta)
  expect([salva.attributes('disabled'), finestra.findAll('li [role=checkbox]')]).toEqual(['', []])
})
