import { invia, ZelRootServer } from '@/data/http'
import { cancellaSessione } from '@/data/sessione'
import { bloccando } from './attesa'

/** Ends the session and starts the page afresh; without an answer of the server the session goes on, and this is false. */
export async function logout(): Promise<boolean> {
  try {
    await bloccando(() => invia(`${ZelRootServer}/zel/gen/auth/logout`))
  } catch {
    return false
  }
  cancellaSessione({ scaduta: false })
  location.reload()
  return true
}
