import { expect, test } from 'vitest'
import { ZEL, type Operatore } from '@/data/ZEL'
import type { AttivitaAna } from '@/view/zel-utils/attivita/Attivita'
import { conBackend } from '@prove/conBackend'
import { daBraccialetto, inCorso } from './braccialetto'

const quando = (testo: string) => new Date(`2026-03-${testo}`)

test.each([
  ['before it begins', '10:00', '11:00', '10T09:59:59', false],
  ['at its first minute', '10:00', '11:00', '10T10:00', true],
  ['within its last minute', '10:00', '11:00', '10T11:00:59', true],
  ['a minute later', '10:00', '11:00', '10T11:01', false],
  ['on another day', '10:00', '11:00', '11T10:30', false],
  ['over midnight, before it', '23:00', '01:00', '10T23:30', true],
  ['over midnight, after it', '23:00', '01:00', '11T00:30', true],
  ['the night before one that begins tonight', '23:00', '01:00', '10T00:30', false],
])('whether a planned activity is due: %s', (_, dalle, alle, adesso, dovuta) => {
  const riga = { data: '2026-03-10T00:00:00', dalle: `2026-03-10T${dalle}:00`, alle: `2026-03-10T${alle}:00` }
  expect(inCorso(riga, quando(adesso))).toBe(dovuta)
  expect(inCorso({ ...riga, alle: null }, quando(adesso))).toBe(false)
})

test.each([
  ['it belongs to nobody', '04A6FFFF', null, 'Braccialetto non associato'],
  [
    'nothing is due, and only other professional figures may do it',
    '04A61B5D',
    'F;',
    'NON_PUOI_INSERIRE_RILEVAZIONI_QUESTA_ATTIVITA',
  ],
])('a wristband starts no activity if %s', async (_, nfc, figProf, perche) => {
  await conBackend()
  ZEL.moduli.modulo49 = { operatore: { id: 501, tipo: 'I' } as Operatore }
  const ana = { id: 457, figProf } as AttivitaAna
  expect(await daBraccialetto(nfc, { ana, esiti: [] }, new Date())).toBe(perche)
})
