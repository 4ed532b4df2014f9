import { expect, test } from 'vitest'
import { ZEL } from '@/data/ZEL'
import { livelli } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import { portlet, videate } from '@/std/videateAmmesse'
import { apriPagina, apriRegistrazioni } from '@/view/zel-utils/registrazione/apriPagina'
import { apriVideata } from './apriVideata'

const CATETERE = { form: 'VZ.eventi.view.catetere.Catetere', descrizione: 'Catetere', codVideata: '12' }

test('an entry opens its screen above the open ones, if this client has it and a server may open it', () => {
  Object.assign(ZEL.parametriGenerali, { portlet, videate })
  expect(apriVideata(CATETERE, 'videate', { idModuloPrg: 7 })).toBe(true)
  expect(livelli.pagine[livelli.attivo]?.zelConfig).toMatchObject({
    percorsoVideata: 'VZ.eventi.catetere.Catetere',
    nomeVideata: 'Catetere',
    permesso: 'L',
    idModuloPrg: 7,
  })
  for (const form of ['VZ.progetti.view.Pai', 'VZ.parametri.view.Grafico'])
    expect(apriVideata({ ...CATETERE, form }, 'videate')).toBe(false)
  expect(messaggi.avvisi.map(({ righe }) => righe[0]?.testo)).toEqual(['Videata non gestita', 'Videata non gestita'])
  expect(livelli.attivo).toBe('Level1')
})

const pagina = { percorsoVideata: 'VZ.eventi.catetere.Catetere', nomeVideata: 'Catetere', permesso: 'N' } as const
test.each([
  ['an entry', () => apriVideata({ ...CATETERE, tipoPermesso: 'N' }, 'videate'), false],
  ['registrations', () => apriRegistrazioni(pagina), false],
  ['a page', () => apriPagina(pagina), undefined],
])('without permission %s cannot be opened, and a message says why', async (_, apri, esito) => {
  expect(await apri()).toBe(esito)
  expect([messaggi.scatola?.righe[0]?.testo, livelli.pagine]).toEqual(['NESSUN_PERMESSO', {}])
})
