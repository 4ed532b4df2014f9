import { expect, test, vi } from 'vitest'
import { messaggi } from '@/std/messaggi'
import { NuovaVoceController } from '@/view/zel-utils/registrazione/NuovaVoceController'
import { provaRiconferma, RICONFERME } from '@prove/riconferma'
import { apriVideata } from '@prove/schermo'
import { DescrFrequentiController } from './DescrFrequentiController'
import { accoda, adatte, giaPresente, type Descrizione } from './descrizioni'

const [INFERMIERISTICO, EDUCATIVO, COLLOQUIO, USCITA] = [601, 604, 4600250, 4600253]
const descrizioni = [
  ['per tutti', null, ''],
  ['infermieristico', INFERMIERISTICO, null],
  ['educativo', String(EDUCATIVO), null],
  ['educativo, colloquio', EDUCATIVO, COLLOQUIO],
  ['colloquio', null, String(COLLOQUIO)],
].map(([testo, codiceArea, codiceCampo], id) => ({ id, testo, codiceArea, codiceCampo }) as Descrizione)

test.each([
  ['without a typology', EDUCATIVO, null, ['per tutti', 'educativo']],
  ['with a typology', EDUCATIVO, COLLOQUIO, ['per tutti', 'educativo', 'educativo, colloquio', 'colloquio']],
  ['with another typology', EDUCATIVO, USCITA, ['per tutti', 'educativo']],
  ['of another type', INFERMIERISTICO, COLLOQUIO, ['per tutti', 'infermieristico', 'colloquio']],
])('the ready-made sentences for a diary %s', (_, area, campo, testi) => {
  expect(adatte(descrizioni, { area, campo }).map(({ testo }) => testo)).toEqual(testi)
})

test.each([
  ['an empty diary', null, 'Dorme.\n', undefined, 'Dorme.\n'],
  ['a diary without a final line break', 'Sta bene', 'Dorme.\n', undefined, 'Sta bene\nDorme.\n'],
  ['a diary with a final line break', 'Sta bene\n', 'Dorme.\n', undefined, 'Sta bene\nDorme.\n'],
  ['a diary that already has one of them', 'Oggi DORME.', 'Mangia.\nDorme.\n', 'Dorme.', 'Oggi DORME.\nMangia.\nDorme.\n'],
])('inserting sentences into %s', (_, diario, righe, doppia, insieme) => {
  expect([giaPresente(diario, righe), accoda(diario, righe)]).toEqual([doppia, insieme])
})

test('a sentence that was annulled without response can no longer be inserted', async () => {
  const persa = async (procedi: () => Promise<Response>) => {
    await procedi()
    throw new TypeError('Failed to fetch')
  }
  const bag = { area: INFERMIERISTICO, campo: null }
  const { schermo } = await apriVideata(DescrFrequentiController, 'S', { 'diari/descfreq/delete': persa }, bag)
  await vi.waitFor(() => expect(schermo.descrizioni.stato).toBe('pronta'))
  const [prima, ...altre] = schermo.descrizioni.righe.map(({ testo }) => testo)
  schermo.scelte = schermo.descrizioni.righe.slice(0, 1)
  const annullata = schermo.eliminaScelta()
  await vi.waitFor(() => expect(messaggi.scatola?.righe[0]!.testo).toBe('MSG_ANNULLA_RECORD'))
  messaggi.scatola!.rispondi('yes')
  await annullata
  expect([schermo.descrizioni.righe.map(({ testo }) => testo), altre.includes(prima!)]).toEqual([altre, false])
})

test.each(RICONFERME)('a sentence is saved once, though its first save got no response: %s', async (_, caso) => {
  const aperta = await apriVideata(DescrFrequentiController, 'S', {}, { area: EDUCATIVO, campo: null })
  await vi.waitFor(() => expect(aperta.schermo.descrizioni.stato).toBe('pronta'))
  const nuova = new NuovaVoceController(aperta.schermo.nuovaVoce)
  await nuova.init()
  nuova.record.testo = 'Ha dormito'
  await provaRiconferma(aperta, caso, {
    crea: 'diari/descfreq/new',
    altra: { idProfilo: 11, codiceArea: INFERMIERISTICO, testo: 'Ha dormito' },
    elenco: ['diari/descfreq/list', { idProfilo: 11 }],
    conferma: () => nuova.salva(),
    correggi: () => (nuova.record.testo = 'Ha dormito bene'),
    dice: ({ codiceArea, testo }) => `${codiceArea} ${testo}`,
    voci: ['604 Ha dormito', '604 Ha dormito bene', '601 Ha dormito'],
    anonime: true,
  })
})
