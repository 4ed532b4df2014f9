import { leggi, Rifiuto, SenzaRisposta, ZelRootServer } from '@/data/http'
import type { Gettoni } from '@/data/sessione'
import { ZEL } from '@/data/ZEL'
import { codiceOAuth } from '@/device/oauth'
import { perche } from '@/std/messaggi'
import { ripetiScelte } from '@/std/moduloEntrata'
import { unoAllaVolta } from '@/std/ordine'
import { riaccesso } from '@/std/riaccesso'
import { traduci } from '@/std/traduci'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import { accesso, leggiProvider, riconosci, type Credenziali } from './credenziali'

/** Asks in a session of its own: what asks in the page's session waits for the new one. */
const nellaSessione =
  (token: string): typeof leggi =>
  (indirizzo, parametri, opzioni) =>
    leggi(indirizzo, parametri, { ...opzioni, token })

/** The operator whose session is over signs in again, and finds the page as it was. */
export class RiaccessoController extends ZELViewController {
  username = accesso.username
  password = ''
  errore = ''

  get nomeUtente() {
    return ZEL.parametriGenerali.nomeUtente
  }
  /** Another program has signed the operator in, and kept the name to itself. */
  get chiediNome() {
    return !accesso.username
  }
  get conProvider() {
    return accesso.oAuthType !== ''
  }

  readonly entra = unoAllaVolta(async () => {
    this.errore = ''
    try {
      const credenziali = await this.credenziali()
      const gettoni = credenziali && (await this.apriSessione(credenziali))
      // The operator may have given up meanwhile.
      if (gettoni) riaccesso.rispondi?.(gettoni)
    } catch (errore) {
      if (!(errore instanceof SenzaRisposta)) this.password = ''
      const motivo = perche(errore)
      this.errore = typeof motivo === 'string' ? traduci(motivo) : motivo.map(({ testo = '' }) => traduci(testo)).join('\n')
    }
  })

  /** Gives up what isn't saved. The browser asks: a box of our own may be waiting beneath the window. */
  esci() {
    if (confirm('Quello che non è ancora salvato andrà perso. Uscire?')) riaccesso.rispondi?.()
  }

  private async credenziali(): Promise<Credenziali | undefined> {
    const { username, password } = this
    if (!this.conProvider) return { username, password }
    const { oAuthType } = accesso
    const code = await codiceOAuth((await leggiProvider())[oAuthType]!)
    return code ? { code, oAuthType } : undefined
  }

  /** A password that is due to be changed can wait for the next sign-in: what was written can't. */
  private async apriSessione(credenziali: Credenziali): Promise<Gettoni> {
    const { codUtente, token = '', refreshToken = '' } = await riconosci(credenziali, nellaSessione(''))
    const ottieni = nellaSessione(token)
    if (String(codUtente) !== String(ZEL.parametriGenerali.codUtente)) {
      // Else a browser that holds the session in a cookie would be left in that of somebody else. Servers may answer anything to it.
      await ottieni(`${ZelRootServer}/zel/gen/auth/logout`).catch(() => {})
      throw new Rifiuto(`Qui può continuare solo ${this.nomeUtente}.`)
    }
    await ripetiScelte(ottieni)
    return { token, refreshToken }
  }
}
