import { expect, onTestFinished, test, vi } from 'vitest'
import { ascoltaCodici } from '@/device/lettoreCodici'
import { scriviQuantoPrima } from './scrittoPrima'

/** Types as the browser does, with so many milliseconds from key to key. */
function batti(tasti: string, pausa: number) {
  for (const key of tasti.split(' ')) {
    vi.advanceTimersByTime(pausa)
    const tasto = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    Object.defineProperty(tasto, 'timeStamp', { value: performance.now() })
    const dove = document.activeElement as HTMLInputElement
    if (dove.dispatchEvent(tasto) && key.length === 1 && dove.matches('input')) dove.value += key
  }
}
const SCANNER = 15
const PERSONA = 120

test.each([
  ['what somebody types', '7 2', '5', PERSONA, '725', []],
  ['a code', '4 5', '0 1', SCANNER, '', ['4501']],
  ['a code but for its end', '4 5 0 1', '', SCANNER, '', ['4501']],
])('%s while a form opens', (_, prima, dopo, pausa, resta, letti) => {
  vi.useFakeTimers()
  vi.advanceTimersByTime(10_000)
  const letto: string[] = []
  onTestFinished(ascoltaCodici((codice) => letto.push(codice)))
  batti(prima, pausa)
  const campo = document.body.appendChild(document.createElement('input'))
  campo.focus()
  scriviQuantoPrima()
  batti(`${dopo} Enter`.trim(), pausa)
  expect([campo.value, letto]).toEqual([resta, letti])
})
