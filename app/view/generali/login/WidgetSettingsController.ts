import { globals } from '@/data/globals'
import { salvaIndirizzo } from '@/device/rootSrv'
import { fineAttesa, inizioAttesa } from '@/std/attesa'
import { provaConnessione, serverRisponde } from '@/std/connessione'
import { avviso } from '@/std/messaggi'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'

/** What the settings ask their opener to read again once another server is in use. */
export interface OpzioniDiAccesso {
  leggiDomini(): unknown
  leggiOAuth(): unknown
}

const NON_ESEGUITO = '- test non eseguito -'
const POSITIVO = '- test positivo!! -'
const NEGATIVO = '- test negativo!! -'

/** A typed address as service paths are appended to it, or nothing when it is no web address. */
export function radiceDa(testo: string): string | undefined {
  try {
    const { protocol, origin, pathname } = new URL(testo)
    if (/^https?:$/.test(protocol)) return (origin + pathname).replace(/\/+$/, '')
  } catch {
    // The text is no address at all.
  }
}

export class WidgetSettingsController extends ZELViewController<{ controller: OpzioniDiAccesso }> {
  aperto = false
  codice = ''
  codiceErrato = false
  indirizzo = globals.AppNative.PathIsSet ? globals.PathWebService : ''
  esitoProva = NON_ESEGUITO
  private provato = false

  get applicabile() {
    return this.provato && radiceDa(this.indirizzo) !== undefined
  }

  sblocca() {
    this.aperto = this.codice === import.meta.env.VITE_CODICE_IMPOSTAZIONI
    this.codiceErrato = !this.aperto
  }

  async provaServer() {
    const radice = radiceDa(this.indirizzo)
    if (!radice) {
      this.esitoProva = NEGATIVO
      return
    }
    inizioAttesa()
    const risponde = await serverRisponde(radice)
    fineAttesa()
    // The answer says nothing of an address that was typed meanwhile.
    if (radice !== radiceDa(this.indirizzo)) return
    this.provato = risponde
    this.esitoProva = risponde ? POSITIVO : NEGATIVO
  }

  async applica() {
    const radice = radiceDa(this.indirizzo)
    if (!radice) return
    if (globals.AppIsNative) {
      await salvaIndirizzo(radice)
      void provaConnessione()
    } else {
      // The next start takes the root that the page came with: a shared computer must not be left on another one.
      globals.PathWebService = radice
      avviso('Indirizzo in uso fino al prossimo caricamento della pagina')
    }
    this.zelConfig.controller.leggiDomini()
    this.zelConfig.controller.leggiOAuth()
  }
}
