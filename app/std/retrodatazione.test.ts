import { expect, test, vi } from 'vitest'
import { messaggi } from './messaggi'
import { leggiPolicy, modificabili, type Dove, type Policy } from './retrodatazione'

test.each<[Policy, string, string]>([
  [{ consenti: 'T', tipo: 1 }, 'ora', ''],
  [{ tipo: '1' as never }, 'ora', ''],
  [{ consenti: 'T', tipo: 2 }, 'data ora', 'data ora'],
  [{ consenti: 'F', tipo: 2 }, '', ''],
  [{ consenti: 'F', tipo: 1 }, '', ''],
])('%o: editable in the header "%s", elsewhere "%s"', (policy, testata, dettaglio) => {
  const campi = (dove: Dove) =>
    Object.entries(modificabili(policy, dove))
      .flatMap(([campo, aperto]) => (aperto ? campo : []))
      .join(' ')
  expect([campi('testata'), campi('dettaglio'), campi('adesso')]).toEqual([testata, dettaglio, ''])
})

test('the same refusal is shown once, and date and time stay editable', async () => {
  const rifiuta = (message: string) => vi.stubGlobal('fetch', async () => Response.json({ success: false, message }))
  rifiuta('Mai previsto')
  const lette = [await leggiPolicy(), await leggiPolicy()]
  rifiuta('Sospeso')
  lette.push(await leggiPolicy())
  expect(lette.map((policy) => modificabili(policy, 'testata').data)).toEqual([true, true, true])
  expect(messaggi.avvisi.map(({ righe }) => righe[0]!.testo)).toEqual([
    'Regole per le date passate: Mai previsto',
    'Regole per le date passate: Sospeso',
  ])
})

test('without a policy of the profile any date and time can be written', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: [] }))
  expect(modificabili(await leggiPolicy(), 'testata')).toEqual({ data: true, ora: true })
})
