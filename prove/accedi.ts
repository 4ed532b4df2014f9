import type { Backend } from '@demo/backend'

export interface Esito {
  status: number
  success: boolean
  message: string
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each service answers its own data
  data: any
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- as above, for menus
  children: any
}

/** Signs an operator in, for tests: the tokens of the session, and a way to ask the services directly. */
export async function accedi(backend: Backend, utente = 'infermiera') {
  async function chiedi(indirizzo: string, parametri: Record<string, string | number> = {}, corpo?: unknown): Promise<Esito> {
    const query = new URLSearchParams(Object.entries(parametri).map(([nome, valore]) => [nome, String(valore)]))
    const risposta = await backend.fetch(
      new Request(`http://localhost${indirizzo}?${query}`, {
        method: corpo === undefined ? 'GET' : 'POST',
        headers: { 'ZEL-JWT': `Bearer ${sessione.token}` },
        body: corpo instanceof URLSearchParams ? corpo : JSON.stringify(corpo),
      }),
    )
    return { status: risposta.status, ...(await risposta.json()) }
  }

  const sessione = { token: '', refreshToken: '', chiedi }
  const credenziali = { username: btoa(utente), password: btoa('demo'), encrypt: 'F', source: 'zelqimtouch' }
  const { data } = await chiedi('/zel/gen/auth/login', {}, new URLSearchParams(credenziali))
  return Object.assign(sessione, { token: data[0].token as string, refreshToken: data[0].refreshToken as string })
}

/**
 * A colleague of the nurse, who works on the same records meanwhile: asks a service as she would. It takes whatever
 * knows the back end: the network of a test, or an opened screen.
 *
 *   const laCollega = comeCollega(rete)
 *   const [letta] = (await laCollega('parametri/visite/get', { id })).data
 *   await laCollega('parametri/visite/update', {}, { ...letta, note: 'Vista alle 10' })
 */
export const comeCollega =
  ({ backend }: { backend: Backend }) =>
  async (servizio: string, parametri?: Record<string, string | number>, corpo?: object) => {
    // Hours may pass in a test, and her session with them.
    const { chiedi } = await accedi(backend, 'collega')
    return chiedi(`/zel/qim/vz/ws/${servizio}`, parametri, corpo)
  }
