import { beforeEach, expect, test, vi } from 'vitest'
import { SenzaRisposta } from '@/data/http'
import { apri } from './livelli'
import { getServerTime, leggiCondivisa, leggiPerPagina } from './servizi'

const rete = vi.fn<typeof fetch>()
beforeEach(() => void vi.stubGlobal('fetch', rete.mockReset()))

test('the server time is read as a date, and an empty response is an error', async () => {
  rete.mockResolvedValueOnce(Response.json({ success: true, data: '2024-03-05T08:05:10' }))
  expect(await getServerTime()).toEqual(new Date(2024, 2, 5, 8, 5, 10))
  rete.mockResolvedValueOnce(Response.json({ success: true }))
  await expect(getServerTime()).rejects.toBeInstanceOf(SenzaRisposta)
})

test('a shared list is read once for each set of parameters, and again after a failure', async () => {
  rete.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const sedi = () => leggiCondivisa<number>('$fakePath$/sedi', { sede: 1 })
  const fallite = await Promise.allSettled([sedi(), sedi()])
  expect(fallite.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(rete).toHaveBeenCalledTimes(1)

  rete.mockImplementation(async () => Response.json({ success: true, data: [rete.mock.calls.length] }))
  expect(await Promise.all([sedi(), sedi()])).toEqual([[2], [2]])
  expect(await sedi()).toEqual([2])
  expect(await leggiCondivisa('$fakePath$/sedi', { sede: 2 })).toEqual([3])
})

test('what the facility may change is read once for each page', async () => {
  rete.mockImplementation(async () => Response.json({ success: true, data: [rete.mock.calls.length] }))
  const risposte = () => Promise.all([leggiPerPagina('$fakePath$/risposte'), leggiPerPagina('$fakePath$/risposte')])
  expect([await risposte(), await risposte()]).toEqual(Array(2).fill([[1], [1]]))
  apri('Altra')
  expect(await risposte()).toEqual([[2], [2]])
})

test('nobody can change a response that others share', async () => {
  rete.mockResolvedValue(Response.json({ success: true, data: [{ figli: [{ nome: 'a' }] }] }))
  const [riga] = await leggiCondivisa<{ figli: { nome: string }[] }>('$fakePath$/elenco')
  expect(() => Object.assign(riga!.figli[0]!, { nome: 'b' })).toThrow(TypeError)
  expect(() => (riga!.figli as unknown[]).push(1)).toThrow(TypeError)
})
