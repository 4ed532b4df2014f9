import { salvaToken } from '@/data/sessione'
import { ZEL } from '@/data/ZEL'
import { messaggi } from '@/std/messaggi'
import { vi } from 'vitest'
import { accedi } from './accedi'
import { creaBackend } from '@demo/backend'

/**
 * For unit tests: signs an operator in to a back end of the test's own, which answers whatever the client asks from then on.
 * Each request passes `strada` first, which may hold it back or lose it.
 */
export async function conBackend(utente = 'infermiera') {
  const backend = creaBackend()
  const { token, refreshToken } = await accedi(backend, utente)
  salvaToken(token, refreshToken)
  Object.assign(messaggi, { scatola: null, inCoda: [], avvisi: [] })
  Object.assign(ZEL.parametriGenerali, { idProfiloQim: 11, idProfiloPwdDeQim: 4101 })
  const rete = { backend, strada: (_indirizzo: string): Promise<void> | void => {} }
  vi.stubGlobal('fetch', async (indirizzo: string, { method, headers, body }: RequestInit) => {
    await rete.strada(indirizzo)
    return backend.fetch(new Request(indirizzo, { method, headers, body }))
  })
  return rete
}
