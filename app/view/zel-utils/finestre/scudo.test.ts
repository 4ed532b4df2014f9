import { expect, test } from 'vitest'
import { toccaOra } from './scudo'

test('the second tap of a double tap does not take the focus from the form that the first one has opened', () => {
  const [ospite, campo, vuoto] = ['button', 'input', 'p'].map((tag) => document.body.appendChild(document.createElement(tag)))
  toccaOra(ospite!, 50, 200)
  const prendeFuoco = (dove?: Element) =>
    dove!.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true, clientX: 52, clientY: 202 }))
  expect([ospite, campo, vuoto].map(prendeFuoco)).toEqual([true, false, false])
})
