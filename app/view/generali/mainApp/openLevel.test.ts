import { expect, test } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { livelli } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import { portlet, videate } from '@/std/videateAmmesse'
import { openLevel } from './openLevel'

test('an entry of the agenda opens its record screen over what is open, unless this client has none', () => {
  Object.assign(ZEL.parametriGenerali, { portlet, videate })
  const voce = { titoloVideata: 'Catetere', tipoPermesso: 'S' as const, idModuloPrg: 7, codVideata: '12' }
  expect(openLevel({ ...voce, nomeForm: 'VZ.eventi.view.catetere.Catetere' })).toBe(true)
  expect(livelli.pagine[livelli.attivo]?.zelConfig).toMatchObject({
    percorsoVideata: 'VZ.eventi.catetere.Catetere',
    nomeVideata: 'Catetere',
    idModuloPrg: 7,
  })
  expect(openLevel({ ...voce, nomeForm: 'VZ.progetti.view.Pai' })).toBe(false)
  expect(messaggi.avvisi[0]?.righe[0]?.testo).toBe('Videata non gestita')
  expect(livelli.attivo).toBe('Level1')
})
