import { expect, test } from 'vitest'
import { apriVideata, conferma } from '@prove/schermo'
import { SchedeLibereController } from './SchedeLibereController'

test.each([
  ['SL_DOLORE', 11],
  ['SL_INGRESSO', 12],
])('the card %s loads and saves only its own registrations', async (codVideata, idScheda) => {
  const { schermo, richieste, chieste } = await apriVideata(SchedeLibereController, 'S', {}, { codVideata })
  await schermo.naviga('destra')
  await schermo.nuovo()
  const nota = Object.keys(schermo.record).find((campo) => campo.startsWith('_tmp_nota')) as '_tmp_nota_1'
  schermo.record[nota] = 'Sereno'
  await conferma(schermo)
  const testate = richieste.filter(({ servizio }) => servizio.startsWith('testate/'))
  expect(testate.map(({ query }) => query.get('extraParams'))).toEqual(Array(3).fill(`idScheda:${idScheda}`))
  expect(chieste('schedeLibere/new').map(({ corpo }) => corpo)).toEqual([expect.objectContaining({ id: -9999, idScheda })])
})
