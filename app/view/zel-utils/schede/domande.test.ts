import { expect, test } from 'vitest'
import { fasciaDi } from './domande'

const FASCE = [
  { punteggioMin: 0, punteggioMax: 18, descrizione: 'alto' },
  { punteggioMin: 18, punteggioMax: 23, descrizione: 'moderato' },
  { punteggioMin: 25, punteggioMax: 28, descrizione: 'basso' },
]

test.each([
  [0, 'alto'],
  [17, 'alto'],
  [18, 'moderato'],
  [23, 'moderato'],
  [24, ''],
  [28, 'basso'],
  [-1, ''],
])('a score of %i means "%s": of two matching ranges the later one counts', (punteggio, descrizione) => {
  expect(fasciaDi(FASCE, punteggio)?.descrizione ?? '').toBe(descrizione)
})
