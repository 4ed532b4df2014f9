import { expect, it, vi } from 'vitest'
import { usaPagine } from './usaPagine'

const numeri = (da: number, quanti: number) => Array.from({ length: quanti }, (_, i) => da + i)

it('asks for pages until one is not whole, and never for two at once', async () => {
  const leggi = vi.fn(async (primo: number, quanti: number) => numeri(primo, Math.min(quanti, 25 - primo)))
  const pagine = usaPagine(leggi)
  await Promise.all([pagine.altre(), pagine.altre()])
  await pagine.altre()
  await pagine.altre()
  await pagine.altre()
  expect(pagine.righe).toEqual(numeri(0, 25))
  expect(leggi.mock.calls).toEqual([
    [0, 10],
    [10, 10],
    [20, 10],
  ])
})

it('ends with the empty page that follows the last whole one', async () => {
  const leggi = vi.fn(async (primo: number) => (primo ? [] : numeri(0, 10)))
  const pagine = usaPagine(leggi)
  for (let i = 0; i < 4; i++) await pagine.altre()
  expect(leggi).toHaveBeenCalledTimes(2)
})

it('drops a page of the list as it was before it started afresh', async () => {
  const risposte: ((righe: string[]) => void)[] = []
  const pagine = usaPagine(() => new Promise<string[]>((risolvi) => risposte.push(risolvi)), 1)
  const vecchia = pagine.altre()
  const nuova = pagine.ricarica()
  risposte[1]!(['Rossi'])
  await nuova
  risposte[0]!(['Bianchi'])
  await vecchia
  expect(pagine.righe).toEqual(['Rossi'])
  expect(pagine.fase).toBe('ferma')
})

it('can be asked again for a page that failed', async () => {
  const leggi = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(['Rossi'])
  const pagine = usaPagine(leggi)
  await expect(pagine.altre()).rejects.toThrow('offline')
  await pagine.altre()
  expect(pagine.righe).toEqual(['Rossi'])
})
