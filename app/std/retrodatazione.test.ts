import { expect, test, vi } from 'vitest'
import { leggiPolicy, modificabili, type Dove, type Policy } from './retrodatazione'

test.each<[Policy, string, string]>([
  [{ consenti: 'T', tipo: 1 }, 'ora', ''],
  [{ tipo: 1 }, 'ora', ''],
  [{ consenti: 'T', tipo: 2 }, 'data ora', 'data ora'],
  [{ consenti: 'F', tipo: 2 }, '', ''],
  [{ consenti: 'F', tipo: 1 }, '', ''],
])('%o: on the header "%s", elsewhere "%s"', (policy, testata, dettaglio) => {
  const campi = (dove: Dove) =>
    Object.entries(modificabili(policy, dove))
      .flatMap(([campo, aperto]) => (aperto ? campo : []))
      .join(' ')
  expect([campi('testata'), campi('dettaglio'), campi('adesso')]).toEqual([testata, dettaglio, ''])
})

test('a profile without a policy may write any date and time', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: [] }))
  expect(modificabili(await leggiPolicy(), 'testata')).toEqual({ data: true, ora: true })
})
