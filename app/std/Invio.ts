import { bloccando } from './attesa'
import { clona, diversi, quantiValori } from './differenze'
import type { EsitoSalva } from './salvataggio'

/**
 * What a screen says of the entries that it creates. `T` is an entry as the server tells it, or several that one save creates.
 */
export interface DiUnInvio<V extends object, T, R> {
  /** The entries of the server that may be the one sent: by the same person, of the same moment, and not there before. */
  cerca(inviata: V): Promise<readonly T[] | null | undefined>
  /** Whether an entry of the server's says what was sent: `comprende` tells. */
  corrisponde(trovata: T, inviata: V): boolean
  /** Only some of what was sent together has arrived: it is saved anew, even if nothing was changed since. */
  parziale?(trovata: T): boolean
  /** Annuls an entry that no longer says what is written now, or that was saved once too often. */
  annulla(trovata: T, inviata: V): Promise<unknown>
  /**
   * Changes an entry that was saved as it stood before into what is written now. Without it, or when it gives nothing, the entry
   * is annulled and another one is created.
   */
  correggi?(trovata: T, attuale: V, inviata: V): Promise<EsitoSalva<R>> | undefined
}

interface Arrivata<V, T> {
  trovata: T
  inviata: V
}

const inComune = (a: unknown, b: unknown) => [a].flat().some((una) => [b].flat().some((altra) => !diversi(una, altra)))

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

  async salva(scritta: V, crea: () => Promise<EsitoSalva<R>>): Promise<EsitoSalva<R> & { ritrovata?: T }> {
    const attuale = clona(scritta)
    const arrivate = this.incerto ? await bloccando(() => this.arrivate()) : []
    const uguale = arrivate.find(({ trovata, inviata }) => !diversi(inviata, attuale) && !this.di.parziale?.(trovata))
    const tenuta = uguale ?? arrivate[0]
    for (const altra of arrivate) if (altra !== tenuta) await this.annulla(altra)
    if (uguale) {
      this.dimentica()
      return { esito: 'riuscito', ritrovata: uguale.trovata }
    }
    const corretta = tenuta && (await this.di.correggi?.(tenuta.trovata, attuale, tenuta.inviata))
    if (corretta) return this.concluso(attuale, corretta)
    if (tenuta) await this.annulla(tenuta)
    return this.concluso(attuale, await crea())
  }

  private concluso(inviata: V, risposta: EsitoSalva<R>) {
    if (risposta.esito === 'riuscito') this.dimentica()
    if (risposta.esito === 'ignoto') this.incerte.push(inviata)
    return risposta
  }

  private async annulla({ trovata, inviata }: Arrivata<V, T>) {
    await bloccando(() => this.di.annulla(trovata, inviata))
    this.incerte = this.incerte.filter((una) => una !== inviata)
  }

  /** What has arrived of all that was sent, each entry once, the latest first. */
  private async arrivate() {
    const arrivate: Arrivata<V, T>[] = []
    // An entry also matches what was sent with fewer values than it has: so what was sent with the most is looked for first.
    const inOrdine = this.incerte.toReversed().sort((a, b) => quantiValori(b) - quantiValori(a))
    for (const inviata of inOrdine) {
      const libera = (una: T) => !arrivate.some(({ trovata }) => inComune(trovata, una))
      const trovate = (await this.di.cerca(inviata)) ?? []
      const trovata = trovate.find((una) => libera(una) && this.di.corrisponde(una, inviata))
      if (trovata) arrivate.push({ trovata, inviata })
    }
    return arrivate
  }
}
