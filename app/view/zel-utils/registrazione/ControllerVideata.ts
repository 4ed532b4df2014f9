import { watch } from 'vue'
import { Rifiuto, SenzaRisposta } from '@/data/http'
import type { Ospite } from '@/data/ZEL'
import { mostraErrore } from '@/std/messaggi'
import type { PulsanteFloating } from '@/view/zel-utils/componenti/all/ButtonFloating.vue'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'
import type { BagVideata, Schermo } from './Pagina'

/** A command of the page's floating menu. */
export type Azione = PulsanteFloating

interface LetturaAParte {
  leggi: () => unknown
  fallita: boolean
}

/**
 * A screen that a page hosts: it lends the page its buttons, and holds page and resident back while something would be lost.
 * One that shows no registrations, such as a list, a table or a round, derives from this class alone:
 *
 *   export class ConsegneController extends ControllerVideata {
 *     override get pulsanti() {
 *       return [{ id: 'BtnConferma', icona: 'conferma', etichetta: 'Conferma', visibile: this.dirty, comando: () => this.conferma() }]
 *     }
 *     conferma() {
 *       return this.esegui(async () => { … })
 *     }
 *   }
 */
export abstract class ControllerVideata<T extends object = object, Bag extends BagVideata = BagVideata>
  extends ControllerModulo<T, Bag>
  implements Schermo
{
  /** A command is being carried out: no other one begins, and the resident stays. */
  inComando = false
  /** What is read beside the screen's own data, by what it is for. */
  private readonly letture = new Map<string, LetturaAParte>()

  // ---- What a screen may add or change ----

  /** The page's main buttons. */
  get pulsanti(): PulsanteFloating[] {
    return []
  }
  /** What the page's floating menu offers at this moment. */
  get menu(): Azione[] {
    return []
  }
  /** What is on screen is about to change: it can be looked at, not touched. */
  get inCarico() {
    return false
  }
  /** Nothing of the former resident stays on screen. */
  cambioOspite(): void {}

  // ---- What is so at this moment ----

  get pagina() {
    return this.zelConfig.controllerPageStd
  }
  /** The resident on the page: the one whose name is shown is the one written to. */
  get ospite(): Ospite | null {
    return this.pagina.anagraficaCorrente
  }
  get scrivibile() {
    return this.pagina.permesso === 'S'
  }
  /** Something would be lost or misplaced: neither the page nor its resident may change. */
  get occupata() {
    return this.dirty || this.inComando
  }

  // ---- Life ----

  override init(): void | Promise<void> {
    this.pagina.controller = this
    watch(
      () => this.ospite,
      () => this.cambioOspite(),
    )
  }

  /** Carries out one command at a time, and gives the screen back whatever comes of it. */
  protected async esegui(comando: () => unknown) {
    if (this.inComando) return
    this.inComando = true
    try {
      await comando()
    } catch (errore) {
      mostraErrore(errore)
    } finally {
      this.inComando = false
    }
  }

  // ---- What is read beside the screen's own data ----

  /**
   * Reads something that the screen can be used without, such as settings or a count. Should it fail, no box interrupts the
   * user: the page offers to read it again, and until then `manca` tells the screen not to act as if it had come empty.
   */
  async aParte(cosa: string, leggi: () => unknown) {
    const lettura: LetturaAParte = { leggi, fallita: false }
    this.letture.set(cosa, lettura)
    try {
      await leggi()
    } catch (errore) {
      if (!(errore instanceof Rifiuto || errore instanceof SenzaRisposta)) throw errore
      // Another one may have taken its place meanwhile.
      if (this.letture.get(cosa)?.leggi === leggi) this.letture.set(cosa, { leggi, fallita: true })
    }
  }
  manca(cosa: string) {
    return this.letture.get(cosa)?.fallita ?? false
  }
  /** It is of no use any more. */
  protected dimentica(cosa: string) {
    this.letture.delete(cosa)
  }
  private get fallite() {
    return [...this.letture].filter(([, { fallita }]) => fallita)
  }
  /** Says what could not be read, or nothing. */
  get mancanze() {
    const cose = this.fallite.map(([cosa]) => cosa)
    return cose.length ? `Non è arrivato dal server: ${cose.join(', ')}` : ''
  }
  /** Reads again what could not be read. */
  async riprova() {
    await Promise.all(this.fallite.map(([cosa, { leggi }]) => this.aParte(cosa, leggi)))
  }
}
