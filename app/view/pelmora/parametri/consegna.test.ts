import { beforeEach, expect, test } from 'vitest'
import { leggiRecord, testo } from '@/data/RecordStore'
import type { Permesso } from '@/data/ZEL'
import { misure } from '@/view/zel-utils/parametri/parametri'
import { conBackend } from '@prove/conBackend'
import { testoConsegna } from './consegna'

beforeEach(() => conBackend())

const VISITA = {
  pressioneMaxOrto: 120,
  pressioneMaxClino: 115,
  temperatura: 38.5,
  avpu: 0,
  // "Con aiuto", and an answer that the facility no longer has.
  mobilita: 304051,
  alvo: 1,
  testAlcool: 1,
  dolore: 'F',
  note: 'Dorme\n<img src=x onerror=alert(1)>',
}

async function righe(scelte: object, permessi: { V: Permesso; C: Permesso } = { V: 'S', C: 'L' }) {
  const visita = leggiRecord({ ...misure, note: testo }, VISITA)
  const markup = await testoConsegna(visita, permessi, (campo) => campo === 'temperatura', scelte)
  const tabella = new DOMParser().parseFromString(markup, 'text/html')
  expect(tabella.querySelector('img')).toBeNull()
  return [...tabella.querySelectorAll('tr')]
    .slice(1)
    .map((riga) => [...riga.cells].map((cella) => (cella.querySelector('[style*=red]') ? '! ' : '') + cella.textContent.trim()))
}

const DOLORE = ['LAMENTA_DOLORI', 'NO', '']
const CLINICI = [['MOBILITA', 'Con aiuto', ''], DOLORE]
const NOTE = [['Dorme<img src=x onerror=alert(1)>']]

test.each([
  ['nothing chosen', {}, undefined, []],
  [
    'the parameters',
    { parametri: true },
    undefined,
    [
      ['PRESSIONE_SISTOLICA (ORTOSTATICA)', '120', '(UNITA_MISURA_PRESSIONE)'],
      ['PRESSIONE_SISTOLICA (CLINOSTATICA)', '115', '(UNITA_MISURA_PRESSIONE)'],
      ['MOBILITA', 'Con aiuto', ''],
      ['TEMPERATURA', '! 38,5', '(UNITA_MISURA_TEMPERATURA)'],
      ['AVPU', 'VIGILE', ''],
      DOLORE,
    ],
  ],
  [
    'the parameters without permission for the vital ones',
    { parametri: true, noteCheck: true },
    { V: 'N', C: 'S' },
    [...CLINICI, ...NOTE],
  ],
  ['the note as it was typed', { noteCheck: true }, undefined, NOTE],
] as [string, object, { V: Permesso; C: Permesso } | undefined, string[][]][])(
  'the text of a handover: %s',
  async (_, scelte, permessi, attese) => {
    expect(await righe(scelte, permessi)).toEqual(attese)
  },
)
