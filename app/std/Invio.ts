import { bloccando } from './attesa'
import { clona, objNotEquals } from './differenze'
import type { EsitoSalva } from './salvataggio'

/** What a screen says of the entries that it creates. */
export interface DiUnInvio<V extends object, T, R> {
  /** The entries that the server has by now and that may be the one sent: its author's, of its moment, none of them known before. */
  cerca(inviata: V): Promise<readonly T[] | null | undefined>
  /** Whether an entry of the server's says what was sent: `comprende` tells. */
  corrisponde(trovata: T, inviata: V): boolean
  /** Only some of what was sent together has arrived: it is corrected, also when nothing was written since. */
  parziale?(trovata: T, inviata: V): boolean
  /**
   * Makes what is written now of an entry that was saved as it stood before. Where entries can't be changed, it annuls this one and
   * says so: then another one is created.
   */
  correggi(trovata: T, attuale: V, inviata: V): Promise<EsitoSalva<R> | 'annullata'>
}

/**
 * Creates an entry once, however often the network breaks. When a save gets no answer nobody knows whether the entry exists; so
 * before the next try the server is asked, and what was written meanwhile corrects the entry that is found.
 */
export class Invio<V extends object, T, R = unknown> {
  /** What was sent without getting an answer, the latest last. */
  private incerte: V[] = []

  constructor(private readonly di: DiUnInvio<V, T, R>) {}

  /** Something was sent that may have been saved. */
  get incerto() {
    return this.incerte.length > 0
  }
  /** What was sent is given up, or is known to be saved. */
  dimentica() {
    this.incerte = []
  }

  async salva(attuale: V, crea: () => Promise<EsitoSalva<R>>): Promise<EsitoSalva<R> & { ritrovata?: T }> {
    const arrivata = this.incerto ? await bloccando(() => this.arrivata()) : undefined
    if (arrivata) {
      const { trovata, inviata } = arrivata
      if (!objNotEquals(inviata, attuale) && !this.di.parziale?.(trovata, inviata)) {
        this.dimentica()
        return { esito: 'riuscito', ritrovata: trovata }
      }
      const corretta = await this.di.correggi(trovata, attuale, inviata)
      if (corretta !== 'annullata') return this.concluso(attuale, corretta)
      this.dimentica()
    }
    return this.concluso(attuale, await crea())
  }

  private concluso(inviata: V, risposta: EsitoSalva<R>) {
    if (risposta.esito === 'riuscito') this.dimentica()
    if (risposta.esito === 'ignoto') this.incerte.push(clona(inviata))
    return risposta
  }

  private async arrivata() {
    for (const inviata of this.incerte.toReversed()) {
      const trovate = (await this.di.cerca(inviata)) ?? []
      const trovata = trovate.find((una) => this.di.corrisponde(una, inviata))
      if (trovata) return { trovata, inviata }
    }
    return undefined
  }
}
