import { expect, test } from 'vitest'
import { testoConsegna } from './consegna'
import type { Diario } from './Diario'

const diario = { note: 'Febbre nella notte', indicazioniAss: null } as Diario
const TUTTO = { diario: true, indicazioniAss: true }

test.each([
  ['with its text', {}, { diario: true }, 'Febbre nella notte\n'],
  ['with its directions, though it has none', {}, TUTTO, 'Febbre nella notte\n\n'],
  ['with only its directions', { indicazioniAss: 'Idratare' }, { indicazioniAss: true }, 'Idratare\n'],
  ['that is part of an analysis', { alimentaPrePai: 'T' }, TUTTO, '- ALIMENTAPREPAI\n\nFebbre nella notte\n\n'],
  ['that is part of two', { alimentaPrePti: 'T', alimentaPrePri: 'T' }, {}, '- ALIMENTAPREPRI\n- ALIMENTAPREPTI\n\n'],
] as const)('the handover text of a diary %s', (_, campi, scelte, testo) => {
  expect(testoConsegna({ ...diario, ...campi }, scelte)).toBe(testo)
})
