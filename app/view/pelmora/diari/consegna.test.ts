import { expect, test } from 'vitest'
import { testoConsegna } from './consegna'
import type { Diario } from './Diario'

const diario = { note: 'Febbre nella notte', indicazioniAss: null } as Diario
const TUTTO = { diario: true, indicazioniAss: true }

test.each([
  ['of its text', {}, { diario: true }, 'Febbre nella notte\n'],
  ['with directions that it lacks', {}, TUTTO, 'Febbre nella notte\n\n'],
  ['with its directions alone', { indicazioniAss: 'Idratare' }, { indicazioniAss: true }, 'Idratare\n'],
  ['that feeds an analysis', { alimentaPrePai: 'T' }, TUTTO, '- ALIMENTAPREPAI\n\nFebbre nella notte\n\n'],
  ['that feeds two', { alimentaPrePti: 'T', alimentaPrePri: 'T' }, {}, '- ALIMENTAPREPRI\n- ALIMENTAPREPTI\n\n'],
] as const)('the handover of a diary %s', (_, campi, scelte, testo) => {
  expect(testoConsegna({ ...diario, ...campi }, scelte)).toBe(testo)
})
