import { expect, test } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { ESAS, type Esas } from './Esas'
import { EsasController } from './EsasController'

const tutti = (voto: string | null) => Object.fromEntries(ESAS[0]!.domande.map(({ name }) => [name, voto])) as Partial<Esas>
const scrivi = (risposte: Partial<Esas>) => compila(EsasController, 169, risposte)
const SENZA_SPUNTE = {
  autoCompilato: 'F',
  medCompilato: 'F',
  famCompilato: 'F',
  motivoRifiuto: 'F',
  motivoProblemiCognitivi: 'F',
  motivoProblemiOrganizzativi: 'F',
  motivoAltro: 'F',
}

test.each([
  ['every symptom at its worst', tutti('10'), 100],
  ['no symptom at all', tutti('0'), 0],
  ['pain alone', { ...tutti('0'), dolore: '7', autoCompilato: 'T' as const }, 7],
])('%s is saved without a total and without its own validity', async (_, risposte, totale) => {
  const { schermo, inviate } = await scrivi(risposte)
  const corpo = { ...NUOVA, ...SENZA_SPUNTE, ...risposte, id: '-9999', note: null, scadenza: null }
  expect(inviate).toEqual([{ servizio: 'skval/esas/new', query: 'mobile=true', corpo }])
  expect([schermo.dirty, schermo.totali[0]!.valore]).toEqual([false, `${totale}/100`])
})

test('the message names all that is missing: the note for "other reason", and each symptom', async () => {
  const { inviate } = await scrivi({ ...tutti('3'), ansia: null, altro: null, famCompilato: 'T', motivoAltro: 'T' })
  expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toEqual([
    'Campo note non compilato',
    'ESAS_ANSIA non compilato',
    'ESAS_ALTRO non compilato',
  ])
  expect(inviate).toEqual([])
})

test('the reasons are cleared when nobody but the resident has filled in the form', async () => {
  const { schermo } = await scrivi(tutti('3'))
  Object.assign(schermo.record, { medCompilato: 'T', famCompilato: 'T', motivoAltro: 'T' })
  schermo.record.medCompilato = 'F'
  schermo.suCambio('medCompilato')
  expect([schermo.compilatoDaAltri, schermo.record.motivoAltro]).toEqual([true, 'T'])
  schermo.record.famCompilato = 'F'
  schermo.suCambio('famCompilato')
  expect([schermo.compilatoDaAltri, schermo.record.motivoAltro]).toEqual([false, 'F'])
})
