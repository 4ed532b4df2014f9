import { leggiData } from '@/data/date'
import { inRighe } from '@/data/http'
import { ultimato } from '@/data/rete'
import { bloccando } from './attesa'
import { clona, diversi, quantiValori } from './differenze'
import { avviso } from './messaggi'
import { operatore, sonoIo } from './operatore'
import type { EsitoSalva } from './salvataggio'
import { getServerTime } from './servizi'

/**
 * What a screen says of the entries that it creates. `T` is an entry as the server tells it, or several that one save creates.
 */
interface DiUnInvio<V extends object, T, R> {
  /** The entries of the server that may be the one sent. In a list `proprie` finds them. */
  cerca(inviata: V): Promise<readonly T[] | null | undefined>
  /** Whether an entry of the server's says what was sent: `comprende` tells. */
  corrisponde(trovata: T, inviata: V): boolean
  /** Only some of what was sent together has arrived: it is saved anew, even if nothing was changed since. */
  parziale?(trovata: T): boolean
  /**
   * Annuls an entry that no longer says what is written now, or that was saved once too often. Where the server doesn't tell whose
   * an entry is, it gives nothing and annuls nothing: it may be a colleague's.
   */
  annulla(trovata: T, inviata: V): Promise<unknown> | undefined
  /**
   * Changes an entry that was saved as it stood before into what is written now. Without it, or when it gives nothing, the entry
   * is annulled and another one is created.
   */
  correggi?(trovata: T, attuale: V, inviata: V): Promise<EsitoSalva<R>> | undefined
}

/** An entry as a list tells it. Not every list tells who wrote it, and when. */
export interface VoceElencata {
  id: number
  compilatore?: number | null
  compilatoreNominativo?: string | null
  data?: unknown
  dataOra?: unknown
  deletedData?: unknown
}

/**
 * The entries of a list that may be what this operator has sent: nobody else's, none of another moment, and none of those that were
 * there before.
 */
export function proprie<T extends VoceElencata>(
  elenco: readonly T[] | null,
  { prima = [], data }: { prima?: readonly { id: number }[]; data?: Date | null },
): T[] {
  const note = new Set(prima.map(({ id }) => id))
  return inRighe(elenco).filter((voce) => {
    const { compilatore, compilatoreNominativo: nome, deletedData } = voce
    const quando = leggiData(voce.dataOra ?? voce.data)
    const mia = compilatore ? sonoIo(compilatore) : !nome || nome === operatore()?.descr
    return mia && !deletedData && !note.has(voce.id) && (!data || !quando || quando.getTime() === data.getTime())
  })
}

interface Arrivata<V, T> {
  trovata: T
  inviata: V
}

const RIMASTA = "Nell'elenco c'è anche quanto era stato scritto prima: controllare"

const inComune = (a: unknown, b: unknown) => [a].flat().some((una) => [b].flat().some((altra) => !diversi(una, altra)))

/**
 * Creates an entry once, however often the network breaks. When a save gets no answer nobody knows whether the entry exists; so
 * before the next try the server is asked, and what was written meanwhile corrects the entry that is found.
 */
export class Invio<V extends object, T, R = unknown> {
  /** What was sent without getting an answer, the latest last. */
  private incerte: V[] = []

  /** The moment that the entry carries, where nobody is asked for it. */
  quando: Date | null = null

  constructor(private readonly di: DiUnInvio<V, T, R>) {}

  /** Now, by the server's clock. It stays the same until an answer comes, so that the entry can be found by it. */
  async adesso() {
    if (!this.incerto) this.quando = await bloccando(getServerTime)
    return this.quando!
  }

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
    const annullata = this.di.annulla(trovata, inviata)
    if (annullata) await bloccando(() => annullata)
    else avviso(RIMASTA, 5000)
    this.incerte = this.incerte.filter((una) => una !== inviata)
  }

  /** What has arrived of all that was sent, each entry once, the latest first. */
  private async arrivate() {
    // Who asks for what was written up to now has to ask when the server has finished.
    await ultimato()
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
