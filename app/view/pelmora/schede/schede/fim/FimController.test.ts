import { expect, test } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { compila, NUOVA } from '@prove/compila'
import { FIM, type Fim } from './Fim'
import { FimController } from './FimController'

const tutte = (livello: string | null) =>
  Object.fromEntries(FIM.flatMap(({ domande }) => domande.map(({ name }) => [name, livello]))) as Partial<Fim>
const scelte = (prioritaL: string, prioritaN: string, prioritaO: string) => ({ prioritaL, prioritaN, prioritaO })
const scrivi = (record: Partial<Fim>) => compila(FimController, 74, record)

test.each<[string, Partial<Fim>, Partial<Fim>, number[]]>([
  ['full independence', tutte('7'), scelte('1', '1', '1'), [91, 35, 126]],
  ['total dependence', tutte('0'), scelte('2', '2', '2'), [0, 0, 0]],
  ['a resident who walks', { ...tutte('0'), domandaL1: '5', domandaL2: '3' }, scelte('1', '1', '1'), [5, 0, 5]],
  ['a resident with a wheelchair', { ...tutte('0'), domandaL1: '5', domandaL2: '3' }, scelte('2', '1', '1'), [3, 0, 3]],
  ['a resident who reads lips', { ...tutte('1'), domandaN2: '6', domandaO1: '4' }, scelte('1', '2', '1'), [13, 13, 26]],
  ['no choice between two ways', tutte('7'), {}, [84, 21, 105]],
])('%s: of two ways to do an activity only the chosen one counts, and no total is sent', async (_, livelli, priorita, totali) => {
  const { schermo, inviate } = await scrivi({ ...livelli, ...priorita })
  const corpo = { ...NUOVA, ...livelli, ...priorita, id: '-9999', note: null, scadenza: null }
  expect(inviate).toEqual([{ servizio: 'skval/fim/new', query: 'mobile=true', corpo }])
  const massimi = [91, 35, 126]
  expect(schermo.totali.map(({ valore }) => valore)).toEqual(totali.map((totale, i) => `${totale}/${massimi[i]}`))
  expect(schermo.record).toMatchObject(priorita)
})

test('the message names each activity without a level, even in the way that was not chosen', async () => {
  const { schermo, inviate } = await scrivi({ ...tutte('7'), domandaB: null, domandaO2: null, ...scelte('1', '1', '1') })
  expect(messaggi.scatola?.righe.map(({ testo }) => testo)).toEqual([
    'FIM_DOMANDA_B non compilato',
    'FIM_DOMANDA_O2 non compilato',
  ])
  expect(inviate).toEqual([])
  schermo.record.prioritaN = null
  expect(['prioritaL', 'prioritaN', 'note'].map((campo) => Boolean(schermo.avviso(campo)))).toEqual([false, true, false])
})
