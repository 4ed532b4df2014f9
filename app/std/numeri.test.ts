import { expect, test } from 'vitest'
import { FormattaNumero } from './numeri'

test('numbers are written the Italian way', () => {
  expect([FormattaNumero(1234), FormattaNumero(1234567.5, 2), FormattaNumero(0.5)]).toEqual(['1.234', '1.234.567,50', '0,5'])
})
