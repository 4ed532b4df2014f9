import { leggi } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { comprende } from '@/std/differenze'
import { Invio } from '@/std/Invio'
import { mostraErrore } from '@/std/messaggi'
import { unoAllaVolta } from '@/std/ordine'
import { salvaRecord } from '@/std/salvataggio'
import { SERVIZIO } from '@/view/pelmora/diari/DescrFrequentiController'
import type { Descrizione, PerDiario } from '@/view/pelmora/diari/descrizioni'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'

export interface BagDescrizione extends PerDiario {
  /** The sentences that there are already for such a diary. */
  presenti: readonly Descrizione[]
}

/** A new sentence, for diaries such as the one that is being written. */
export class DescrFrequentiInsertController extends ControllerModulo<{ testo: string | null }, BagDescrizione> {
  readonly invio = new Invio<object, Descrizione>({
    cerca: async () => {
      const prima = new Set(this.zelConfig.presenti.map(({ id }) => id))
      const tutte = await leggi<Descrizione[] | null>(`${SERVIZIO}/list`, { idProfilo: ZEL.parametriGenerali.idProfiloQim })
      return tutte?.filter(({ id }) => !prima.has(id))
    },
    corrisponde: comprende,
    annulla: ({ id }) => leggi(`${SERVIZIO}/delete`, { id }),
  })

  override init() {
    this.riempi({ testo: null })
  }

  /** True once it is saved; otherwise it stays as typed, and the user knows why. */
  conferma = unoAllaVolta(async () => {
    if (!this.scritto()) return false
    const { area, campo } = this.zelConfig
    const { idProfiloQim: idProfilo } = ZEL.parametriGenerali
    const descrizione = { ...this.record, codiceArea: area, codiceCampo: campo }
    const crea = () => salvaRecord(`${SERVIZIO}/new`, { ...descrizione, idProfilo }, { messaggi: false })
    try {
      return (await this.invio.salva(descrizione, crea)).esito === 'riuscito'
    } catch (errore) {
      mostraErrore(errore)
      return false
    }
  })
}
