import { expect, test } from 'vitest'
import { conBackend } from '@prove/conBackend'
import { nuovoServer } from '@prove/nuovoServer'
import { perduta } from '@prove/rete'
import { leggiImpostazioniConsegne, leggiRegione, serverDal } from './profilo'

test.each([
  ['the release date of the server', () => serverDal(new Date(2021, 5, 16)), true],
  ['the region', leggiRegione, 'L'],
  ['the settings of handovers', async () => (await leggiImpostazioniConsegne())?.parametri, 'T'],
])('%s is requested until there is a response, and then kept', async (_, leggi, valore) => {
  nuovoServer()
  const rete = await conBackend()
  rete.strada = (procedi) => (rete.chieste.length === 1 ? perduta() : procedi())
  await expect(leggi()).rejects.toMatchObject({ name: 'SenzaRisposta' })
  expect([await leggi(), await leggi(), rete.chieste.length]).toEqual([valore, valore, 2])
})
