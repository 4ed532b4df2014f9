import { computed } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { FormattaData } from './date'

/** Each test is a page of its own, on a device that is five minutes behind. */
let orologio: typeof import('./oggi')
beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 23, 50) })
  vi.resetModules()
  orologio = await import('./oggi')
  return () => vi.useRealTimers()
})

test('a page left open turns with the day of the server, by itself', () => {
  orologio.regolaOrologio(new Date(2026, 2, 10, 23, 55))
  const mostrato = computed(() => FormattaData(orologio.oggi()))
  expect(mostrato.value).toBe('10/03/2026')
  vi.advanceTimersByTime(4 * 60_000)
  expect(mostrato.value).toBe('10/03/2026')
  vi.advanceTimersByTime(90_000)
  expect(mostrato.value).toBe('11/03/2026')
})

test('an answer that was long on its way puts no clock back, a corrected clock does', () => {
  orologio.regolaOrologio(new Date(2026, 2, 10, 23, 55))
  orologio.regolaOrologio(new Date(2026, 2, 10, 23, 54, 20))
  expect(orologio.adesso()).toEqual(new Date(2026, 2, 10, 23, 55))
  orologio.regolaOrologio(new Date(2026, 2, 10, 23, 45))
  expect(orologio.adesso()).toEqual(new Date(2026, 2, 10, 23, 45))
})
