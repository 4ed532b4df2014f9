import { reactive } from 'vue'
import { beforeEach, describe, expect, it } from 'vitest'
import { GeneraleStore } from './GeneraleStore'

interface Riga {
  id: number | null
  nome: string | null
}

const solo = new GeneraleStore<Riga>(['id', 'nome'], 'id')
describe.each([
  ['alone', solo],
  ['inside a controller', reactive({ store: solo }).store as typeof solo],
])('GeneraleStore %s', (_, store) => {
  let ada: Riga, eva: Riga
  beforeEach(() => {
    store.loadData(
      [
        { id: 1, nome: 'Ada' },
        { id: 2, nome: 'Eva' },
      ],
      false,
      10,
    )
    ;[ada, eva] = store.records as [Riga, Riga]
  })

  it('lists changes as deletions, additions and edits, each record once', () => {
    expect(store.getChanges()).toBeNull()
    const nuova = store.createNewRecord({ nome: 'Ida' })
    store.add(nuova)
    store.update(ada, { nome: 'Adele' })
    store.update(ada, { nome: 'Adelina' })
    store.update(nuova, { nome: 'Idina' })
    store.deleteRecord(eva)
    expect(store.getChanges()).toEqual([
      { eliminare: 'T', id: 2 },
      { eliminare: 'F', id: null, nome: 'Idina' },
      { eliminare: 'F', id: 1, nome: 'Adelina' },
    ])
    expect(store.getTotalCount()).toBe(11)
    expect([nuova, ada, eva].map((riga) => store.classifyRecord(riga))).toEqual([
      'zel-new-record',
      'zel-dirty-record',
      'zel-deleted-record',
    ])
    expect(store.records).toContain(eva)
  })

  it('reports an edited and then removed record as deleted only, and forgets one that was never saved', () => {
    store.update(ada, { nome: 'Adele' })
    store.remove(ada)
    const nuova = store.createNewRecord()
    store.add(nuova)
    store.deleteRecord(nuova)
    expect(store.getChanges()).toEqual([{ eliminare: 'T', id: 1 }])
    expect(store.records).toEqual([eva])
  })

  it('puts everything back', () => {
    store.update(ada, { nome: 'Adele' })
    store.deleteRecord(eva)
    store.update(eva, { nome: 'Evelina' })
    store.remove(ada)
    store.add(store.createNewRecord())
    store.rejectChanges()
    expect(store.records).toEqual([
      { id: 1, nome: 'Ada' },
      { id: 2, nome: 'Eva' },
    ])
    expect(store.isModified()).toBe(false)
  })
})
