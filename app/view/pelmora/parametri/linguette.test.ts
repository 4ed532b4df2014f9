import { expect, test } from 'vitest'
import type { Permesso } from '@/data/ZEL'
import { leggiRecord } from '@/data/RecordStore'
import { misure } from '@/view/zel-utils/parametri/parametri'
import { statoMews } from './mews'
import { linguettaIniziale } from './linguette'

const VITALI = { frequenza: 72 }
const PESO = { peso: 72.5 }
const CLINICI = { sonno: 307050 }

test.each<[visita: object | null, V: Permesso, C: Permesso, linguetta: string]>([
  [VITALI, 'S', 'S', 'TabVitali'],
  [PESO, 'S', 'S', 'TabParametri'],
  [CLINICI, 'S', 'S', 'TabClinici'],
  [{ ...VITALI, ...CLINICI }, 'S', 'S', 'TabVitali'],
  [{}, 'S', 'S', 'TabVitali'],
  // Neither chips nor an oxygen flow count as measures.
  [{ ...CLINICI, malattiaAcuta: 'F', oSpo2ot: 2 }, 'S', 'S', 'TabClinici'],
  [{ dolore: 'T' }, 'S', 'S', 'TabClinici'],
  [VITALI, 'N', 'S', 'TabClinici'],
  [CLINICI, 'S', 'N', 'TabVitali'],
  [VITALI, 'L', 'S', 'TabVitali'],
  [null, 'S', 'S', 'TabVitali'],
  [null, 'L', 'S', 'TabClinici'],
  [null, 'S', 'L', 'TabVitali'],
  [null, 'N', 'L', 'TabClinici'],
  [null, 'L', 'L', 'TabVitali'],
])('the first tab for a visit with %o, vital parameters %s, clinical ones %s: %s', (visita, V, C, linguetta) => {
  expect(linguettaIniziale({ V, C }, visita && leggiRecord(misure, { ...visita }))).toBe(linguetta)
})

test.each([
  [0, 'PAZIENTE_STABILE', 'MONITORARE_UNAVOLTA_ALDI', '#86C567'],
  [1, 'PAZIENTE_STABILE', 'MONITORARE_DALLE_ALLE', '#86C567'],
  [2, 'PAZIENTE_STABILE', 'MONITORARE_DALLE_ALLE', '#86C567'],
  [3, 'PAZIENTE_INSTABILE', 'MONITORARE_8H', '#f9aa00'],
  [4, 'PAZIENTE_INSTABILE', 'MONITORARE_6H', '#f9aa00'],
  [5, 'PAZIENTE_CRITICO', 'MONITORARE_6H', '#EE3442'],
  [12, 'PAZIENTE_CRITICO', 'MONITORARE_6H', '#EE3442'],
])('a MEWS score of %i means %s, %s', (punteggio, stato, consiglio, colore) => {
  expect(statoMews(punteggio)).toMatchObject({ stato, consiglio, colore })
})
