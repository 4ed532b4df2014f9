import { leggi } from '@/data/http'
import { comprende } from '@/std/differenze'
import { Invio } from '@/std/Invio'
import { mostraErrore } from '@/std/messaggi'
import { unoAllaVolta } from '@/std/ordine'
import { salvaRecord } from '@/std/salvataggio'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { Letture } from '@/view/zel-utils/registrazione/Letture'
import { leggiFamiliari, leggiRiferimenti, SERVIZIO, type DatiFamiliare, type Familiare } from './Familiare'

const VUOTO: DatiFamiliare = { nominativo: null, grado: null, domicilio: null, telefono: null }

interface BagFamiliare {
  idRicovero: number
  /** The household as it was before. */
  nucleo: readonly Familiare[]
}

/** Takes one of the resident's reference persons into the household; all but the name may be put right. */
export class InsFamiliareController extends ControllerModulo<DatiFamiliare & { persona: number | null }, BagFamiliare> {
  readonly letture = new Letture()
  riferimenti: readonly DatiFamiliare[] | null = null
  readonly invio = new Invio<DatiFamiliare, Familiare>({
    cerca: async () => {
      const prima = new Set(this.zelConfig.nucleo.map(({ id }) => id))
      return (await leggiFamiliari(this.zelConfig.idRicovero))?.filter(({ id }) => !prima.has(id))
    },
    corrisponde: comprende,
    annulla: ({ id }) => leggi(`${SERVIZIO}/delete`, { id }),
  })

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
    const { persona, ...familiare } = this.record
    const crea = () => salvaRecord(`${SERVIZIO}/new`, { ...familiare, idRicovero }, { messaggi: false })
    return (await this.invio.salva(familiare, crea)).esito === 'riuscito'
  }
}
