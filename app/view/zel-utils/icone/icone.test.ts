import { expect, test } from 'vitest'
import { icone } from './icone'

test('no two meanings share an icon', () => {
  const disegni = Object.values(icone)
  expect(Object.keys(icone).filter((_, i) => disegni.indexOf(disegni[i]!) < i)).toEqual([])
})
