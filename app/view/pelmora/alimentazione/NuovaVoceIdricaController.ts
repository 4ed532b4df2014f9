import { leggiData } from '@/data/date'
import { leggi } from '@/data/http'
import { FormattaOra, sommaDataOra } from '@/std/date'
import { mostraErrore } from '@/std/messaggi'
import { adesso, oggi } from '@/std/oggi'
import { unoAllaVolta } from '@/std/ordine'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'
import { BILANCIO, type BilancioIdricoController, type VoceIdrica } from './BilancioIdricoController'

interface Voce {
  ora: string | null
  introdotto: number | null
  espulso: number | null
  note: string | null
}

/** An entry of today's fluids while it is written. */
export class NuovaVoceIdricaController extends ControllerModulo<Voce, { bilancio: BilancioIdricoController }> {
  /** No answer came to the last save. */
  private incerta = false

  override init() {
    this.riempi({ ora: FormattaOra(adesso()), introdotto: null, espulso: null, note: null })
  }

  /** True when it is saved. */
  readonly salvaForm = unoAllaVolta(async () => {
    const { introdotto, espulso } = this.record
    if (!this.campiValidi()) return false
    if (introdotto && espulso) return this.errori('ERRORE_BILANCIO_IDRICO')
    try {
      return await this.salva()
    } catch (errore) {
      mostraErrore(errore)
      return false
    }
  })

  private async salva() {
    const { ora, ...campi } = this.record
    const dataOraMinuti = sommaDataOra(oggi(), ora)
    if (this.incerta && (await this.ritrova(dataOraMinuti))) return true
    const busta = await this.zelConfig.bilancio.salva({ ...campi, dataOraMinuti })
    this.incerta = busta === null
    return Boolean(busta)
  }

  /** Whether the same entry has come to the list since writing began. */
  private async ritrova(quando: Date) {
    const { bilancio } = this.zelConfig
    const { introdotto, espulso, note } = this.record
    const prima = new Set(bilancio.voci.righe.map(({ id }) => id))
    const voci = await leggi<VoceIdrica[] | null>(`${BILANCIO}/list`, {
      idRicovero: bilancio.ospite!.idRicovero,
      data: bilancio.giorno,
    })
    const uguale = (voce: VoceIdrica) =>
      leggiData(voce.data)?.getTime() === quando.getTime() &&
      (voce.introdotto ?? null) === introdotto &&
      (voce.espulso ?? null) === espulso &&
      (voce.note || null) === (note || null)
    return Boolean(voci?.some((voce) => !prima.has(voce.id) && uguale(voce)))
  }
}
