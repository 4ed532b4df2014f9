import { expect, onTestFinished, test, vi } from 'vitest'
import { ascoltaCodici } from './lettoreCodici'

test('the Enter that ends a code touches nothing on screen; what is typed into a field is no code', () => {
  const letto = vi.fn()
  onTestFinished(ascoltaCodici(letto))
  const [pulsante, campo] = [document.createElement('button'), document.createElement('input')]
  document.body.append(pulsante, campo)
  const batti = (dove: HTMLElement, ...tasti: string[]) =>
    tasti.map((key) => dove.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))).at(-1)

  expect(batti(campo, '4', '5', 'Enter')).toBe(true)
  expect(batti(pulsante, 'Tab', 'Enter')).toBe(true)
  expect(letto).not.toHaveBeenCalled()
  expect(batti(pulsante, '4', '5', 'Shift', 'A', 'Enter')).toBe(false)
  expect(letto.mock.calls).toEqual([['45A']])
  pulsante.remove()
  campo.remove()
})
