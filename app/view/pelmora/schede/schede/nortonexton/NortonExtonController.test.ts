import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { messaggi } from '@/std/messaggi'
import SchedaValutazione from '@/view/zel-utils/schede/SchedaValutazione.vue'
import { compila, NUOVA } from '@prove/compila'
import { nuovoServer } from '@prove/nuovoServer'
import { NORTON, PLUS, type Norton } from './NortonExton'
import { NortonExtonController } from './NortonExtonController'

const condizioni = (voto: string) => Object.fromEntries(NORTON[0]!.domande.map(({ name }) => [name, voto])) as Partial<Norton>
const plus = (quanti: number) => Object.fromEntries(PLUS.map(({ name }, i) => [name, i < quanti ? 'T' : 'F'])) as Partial<Norton>
const scrivi = (record: Partial<Norton>, regione = 'L') => {
  nuovoServer()
  return compila(NortonExtonController, 7, record, { 'profili/regione': () => ({ success: true, data: regione }) })
}
const detti = () => messaggi.scatola?.righe.map(({ testo }) => testo)

test.each([
  ['the best of everything', condizioni('4'), plus(0), 20],
  ['two factors besides', condizioni('4'), plus(2), 18],
  ['the worst of everything', condizioni('1'), plus(8), -3],
])('%s: the total is saved with the answers', async (_, voti, fattori, punteggioMassimo) => {
  const { schermo, inviate } = await scrivi({ ...voti, ...fattori })
  const altro = { rischioDec: null, note: null, punteggioMassimo, nonSomministrabile: 'F' }
  expect(inviate).toEqual([
    { servizio: 'skval/norton/new', query: 'mobile=true', corpo: { ...NUOVA, ...voti, ...fattori, ...altro } },
  ])
  expect([schermo.dirty, schermo.totali.map(({ valore }) => valore)]).toEqual([false, [`${punteggioMassimo}/20`]])
})

test('a message appears once when a change makes the total negative, but not for a saved registration', async () => {
  const { schermo } = await scrivi({ ...condizioni('1'), ...plus(5) })
  const spunta = async (quanti: number) => {
    messaggi.scatola = null
    Object.assign(schermo.record, plus(quanti))
    await nextTick()
    return detti()
  }
  expect([await spunta(6), await spunta(7), await spunta(5)]).toEqual([['PUNTEGGIO_NEGATIVO'], undefined, undefined])
  schermo.riempi({ ...schermo.record, ...plus(8) })
  await nextTick()
  expect(detti()).toBeUndefined()
})

test('the message names each condition that is missing', async () => {
  const { inviate } = await scrivi({ condGenerali: '4', ...plus(0) })
  expect(detti()).toEqual(['MSG_CAMPI_STATO_MENTALE', 'MSG_CAMPI_CAMMINARE', 'MSG_CAMPI_MUOVERSI', 'MSG_CAMPI_INCONTINENZA'])
  expect(inviate).toEqual([])
})

test.each([
  ['L', '15', []],
  ['U', '15', ['VSAN:15']],
  ['U', null, ['VSAN:']],
])('in region %s the class of risk %s is shown beside the total, without changing it: %j', async (regione, rischioDec, altro) => {
  const { schermo } = await scrivi({ ...condizioni('3'), rischioDec }, regione)
  const righe = mount(SchedaValutazione, { props: { controller: schermo }, attachTo: document.body }).findAll('.totali p')
  const viste = righe.filter((riga) => riga.isVisible()).map((riga) => riga.text())
  expect(viste).toEqual(['Tot. Punteggio:15/20', ...altro])
})
