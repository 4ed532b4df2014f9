import { bloccando } from '@/std/attesa'
import { clona, objNotEquals } from '@/std/differenze'
import { mostraErrore } from '@/std/messaggi'
import { unoAllaVolta } from '@/std/ordine'
import { salvaRecord } from '@/std/salvataggio'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { Letture } from '@/view/zel-utils/registrazione/Letture'
import { leggiFamiliari, leggiRiferimenti, SERVIZIO, type DatiFamiliare } from './Familiare'

const VUOTO: DatiFamiliare = { nominativo: null, grado: null, domicilio: null, telefono: null }

/** Takes one of the resident's reference persons into the household; all but the name may be put right. */
export class InsFamiliareController extends ControllerModulo<DatiFamiliare & { persona: number | null }, { idRicovero: number }> {
  readonly letture = new Letture()
  riferimenti: readonly DatiFamiliare[] | null = null
  /** What was sent without getting an answer: it may have been saved. */
  incerto: DatiFamiliare | null = null

  override init() {
    this.riempi({ persona: null, ...VUOTO })
    void this.letture.aParte('persone di riferimento', async () => {
      this.riferimenti = await leggiRiferimenti(this.zelConfig.idRicovero)
    })
  }

  get persone() {
    return this.riferimenti?.map(({ nominativo }, codice) => ({ codice, valore: nominativo ?? '' }))
  }

  override suCambio(campo: string) {
    if (campo === 'persona') Object.assign(this.record, VUOTO, this.riferimenti?.[this.record.persona ?? -1])
  }

  /** True once it is saved; else it stays as written, and the user knows why. */
  readonly conferma = unoAllaVolta(async () => {
    try {
      return this.campiCompilati() && (await this.salva())
    } catch (errore) {
      mostraErrore(errore)
      return false
    }
  })

  private async salva() {
    const { idRicovero } = this.zelConfig
    const { persona, ...familiare } = clona(this.record)
    if (this.incerto && !objNotEquals(this.incerto, familiare)) {
      const nucleo = (await bloccando(() => leggiFamiliari(idRicovero))) ?? []
      if (nucleo.some((altro) => !objNotEquals(familiare, altro))) return true
    }
    const { esito } = await salvaRecord(`${SERVIZIO}/new`, { ...familiare, idRicovero }, { messaggi: false })
    this.incerto = esito === 'ignoto' ? familiare : null
    return esito === 'riuscito'
  }
}
