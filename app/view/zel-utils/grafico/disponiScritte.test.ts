import { expect, it } from 'vitest'
import { disponiScritte, RIGA, type Scritta } from './disponiScritte'

const scritta = (x: number, y: number, allarme = false, righe = 1): Scritta => ({ x, y, larghezza: 30, righe, allarme })

/** Which texts cover one another. */
function coperte(scritte: readonly Scritta[], cime: readonly (number | null)[]) {
  const messe = scritte.flatMap((s, i) => (cime[i] === null ? [] : { ...s, da: cime[i]!, a: cime[i]! + s.righe * RIGA }))
  return messe.flatMap((a, i) => messe.slice(i + 1).filter((b) => Math.abs(a.x - b.x) < 30 && a.da < b.a && b.da < a.a))
}

it('a value out of range is written below its point, or above it if there is no room', () => {
  const scritte = [scritta(0, 100, true), scritta(20, 100, true), scritta(100, 195, true), scritta(40, 100)]
  const [prima, accanto, bassa, comune] = disponiScritte(scritte, 'sotto', 200)
  expect([prima! > 100, accanto! < 100, bassa! < 195, comune! > 100]).toEqual([true, true, true, true])
})

it('values out of range are placed first, and no two texts overlap', () => {
  const fitte = Array.from({ length: 40 }, (_, i) => scritta(i * 12, 100 + (i % 3) * 8, i % 2 > 0, 1 + (i % 2)))
  const cime = disponiScritte(fitte, 'sotto')
  expect(coperte(fitte, cime)).toEqual([])
  expect(cime.filter((cima, i) => cima !== null && fitte[i]!.allarme).length).toBeGreaterThan(10)
  expect(disponiScritte([scritta(0, 50), scritta(5, 50, true)], 'sopra')).toEqual([null, 50 - 2 - RIGA])
})
