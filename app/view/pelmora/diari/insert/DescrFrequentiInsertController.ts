import { leggi } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { objNotEquals } from '@/std/differenze'
import { mostraErrore } from '@/std/messaggi'
import { unoAllaVolta } from '@/std/ordine'
import { salvaRecord } from '@/std/salvataggio'
import { SERVIZIO } from '@/view/pelmora/diari/DescrFrequentiController'
import type { Descrizione, PerDiario } from '@/view/pelmora/diari/descrizioni'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'

/** A new sentence, for diaries such as the one that is being written. */
export class DescrFrequentiInsertController extends ControllerModulo<{ testo: string | null }, PerDiario> {
  /** A sentence was sent and no answer came: it may be in the list already. */
  private incerta = false

  override init() {
    this.riempi({ testo: null })
  }

  /** True once it is saved; otherwise it stays as typed, and the user knows why. */
  conferma = unoAllaVolta(async () => {
    const { area, campo } = this.zelConfig
    const { idProfiloQim: idProfilo } = ZEL.parametriGenerali
    const descrizione = { ...this.record, codiceArea: area, codiceCampo: campo }
    try {
      if (this.incerta && (await bloccando(() => this.presente(descrizione, idProfilo)))) return true
    } catch (errore) {
      mostraErrore(errore)
      return false
    }
    const { esito } = await salvaRecord(`${SERVIZIO}/new`, { ...descrizione, idProfilo }, { messaggi: false })
    this.incerta = esito === 'ignoto'
    return esito === 'riuscito'
  })

  /** The same words may stand there for another type of diary. */
  private async presente(descrizione: object, idProfilo?: number | null) {
    const tutte = await leggi<Descrizione[] | null>(`${SERVIZIO}/list`, { idProfilo })
    return tutte?.some((altra) => !objNotEquals(descrizione, altra))
  }
}
