import { computed, effectScope, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { soloUltimo, unoAllaVolta } from './ordine'

function rimandata<T>() {
  let resolve!: (valore: T) => void
  let reject!: (errore: Error) => void
  const promise = new Promise<T>((...esiti) => ([resolve, reject] = esiti))
  return { promise, resolve, reject }
}

/** Its constructor returns the reactive proxy, as that of every controller. */
class Base {
  constructor() {
    return reactive(this)
  }
  salvati: string[] = []
  attesa = rimandata<void>()
  readonly salva = unoAllaVolta(async (voce: string) => {
    await this.attesa.promise
    this.salvati.push(voce)
    return this.salvati.length
  })
  readonly ultima = soloUltimo()
  righe = 'nessuna'
  carica = (lettura: Promise<string>) => this.ultima(lettura, (righe) => (this.righe = righe))
}
/** Fields of a subclass are created after those of its base class, on the same proxy. */
class Figlio extends Base {
  readonly occupata = computed(() => this.salva.inCorso)
}

test('an action runs once at a time, reports that it is running, and can run again after success or failure', async () => {
  const c = new Figlio()
  const prima = c.salva('a')
  expect(c.occupata).toBe(true)
  expect(await c.salva('b')).toBeUndefined()
  c.attesa.resolve()
  expect(await prima).toBe(1)
  expect(c.occupata).toBe(false)

  c.attesa = rimandata()
  c.attesa.reject(new Error('rotto'))
  await expect(c.salva('c')).rejects.toThrow('rotto')
  c.attesa = rimandata()
  c.attesa.resolve()
  expect(await c.salva('d')).toBe(2)
  expect(c.salvati).toEqual(['a', 'd'])
})

test('of several requests only the latest counts, in whatever order they end, and even if others fail', async () => {
  const c = new Figlio()
  const [prima, seconda, terza] = [rimandata<string>(), rimandata<string>(), rimandata<string>()]
  const esiti = [prima, seconda, terza].map(({ promise }) => c.carica(promise))
  terza.resolve('terza')
  expect(await esiti[2]).toBe(true)
  expect(c.ultima.inCorso).toBe(false)
  prima.resolve('prima')
  seconda.reject(new Error('tardi'))
  expect(await Promise.all(esiti)).toEqual([false, false, true])
  expect(c.righe).toBe('terza')

  await expect(c.carica(Promise.reject(new Error('rotta')))).rejects.toThrow('rotta')
  const lasciata = c.carica(Promise.resolve('lasciata'))
  expect(c.ultima.inCorso).toBe(true)
  c.ultima.lascia()
  expect(await lasciata).toBe(false)
  expect(c.righe).toBe('terza')
})

test('after the end of their owner neither pending nor new requests have any effect', async () => {
  const scope = effectScope()
  const c = scope.run(() => new Figlio())!
  const usa = vi.fn()
  const inCorso = c.ultima(Promise.resolve('prima'), usa)
  scope.stop()
  const dopo = c.ultima(Promise.reject(new Error('chiusa')), usa)
  expect(await Promise.all([inCorso, dopo])).toEqual([false, false])
  expect(usa).not.toHaveBeenCalled()
})
