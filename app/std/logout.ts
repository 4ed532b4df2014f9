import { globals } from '@/data/globals'
import { invia, ZelRootServer } from '@/data/http'
import { cancellaSessione, inSessione } from '@/data/sessione'
import { chiudiApp } from '@/device/tastoIndietro'
import { bloccando, bloccato } from './attesa'
import { mostraErrore } from './messaggi'
import { congedo, nonSalvato } from './nonSalvato'
import { riaccesso } from './riaccesso'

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

/**
 * The back button of a phone or a browser never moves between screens: it only offers to quit, and never while a request must not be
 * crossed.
 */
export async function chiediUscita() {
  if (bloccato.value || riaccesso.rispondi) return
  // A computer's browser leaves the login like any page.
  if (globals.AppIsNative || inSessione()) {
    const perdita = nonSalvato.value ? 'Quello che non è ancora salvato andrà perso.\n' : ''
    if (!confirm(`${perdita}Confermare uscita dall'app?`)) return
  }
  if (!inSessione() || (await logout())) await chiudiApp()
}
