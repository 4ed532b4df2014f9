import { invia, ZelRootServer } from '@/data/http'
import { cancellaSessione } from '@/data/sessione'
import { bloccando } from './attesa'
import { mostraErrore } from './messaggi'
import { congedo } from './nonSalvato'

/**
 * Ends the session and starts the page afresh. Without an answer of the server the session goes on: the user is told, and this is
 * false.
 */
export async function logout(): Promise<boolean> {
  congedo.value = true
  try {
    await bloccando(() => invia(`${ZelRootServer}/zel/gen/auth/logout`))
  } catch (errore) {
    congedo.value = false
    mostraErrore(errore)
    return false
  }
  cancellaSessione({ scaduta: false })
  location.reload()
  return true
}
