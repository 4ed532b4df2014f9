import { leggiData } from '@/data/date'
import { leggi } from '@/data/http'
import { bloccando } from '@/std/attesa'
import { FormattaOra, sommaDataOra } from '@/std/date'
import { objNotEquals } from '@/std/differenze'
import { mostraErrore } from '@/std/messaggi'
import { adesso } from '@/std/oggi'
import { unoAllaVolta } from '@/std/ordine'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { BILANCIO, type BilancioIdricoController, type NuovaVoce, type VoceIdrica } from './BilancioIdricoController'

interface Voce {
  ora: string | null
  introdotto: number | null
  espulso: number | null
  note: string | null
}

/** An entry of today's fluids while it is written. */
export class NuovaVoceIdricaController extends ControllerModulo<Voce, { bilancio: BilancioIdricoController }> {
  /** What was sent last, when no answer came. */
  incerta: NuovaVoce | null = null

  override init() {
    this.riempi({ ora: FormattaOra(adesso()), introdotto: null, espulso: null, note: null })
  }

  /** True when it is saved. */
  readonly conferma = unoAllaVolta(async () => {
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
    const { bilancio } = this.zelConfig
    const { ora, ...campi } = this.record
    // The day on screen: it was today's when writing began, and may have ended meanwhile.
    const voce = { ...campi, dataOraMinuti: sommaDataOra(bilancio.giorno, ora) }
    const arrivata = this.incerta && (await this.ritrova(this.incerta))
    if (arrivata && !objNotEquals(this.incerta, voce)) return true
    // The entry was corrected since it was sent: if the first one stayed, both would count.
    if (arrivata) await bilancio.elimina(arrivata)
    const { esito } = await bilancio.salva(voce)
    this.incerta = esito === 'ignoto' ? voce : null
    return esito === 'riuscito'
  }

  /** The same entry, if it has come to the list since writing began. */
  private async ritrova({ dataOraMinuti, introdotto, espulso, note }: NuovaVoce) {
    const { bilancio } = this.zelConfig
    const prima = new Set(bilancio.voci.righe.map(({ id }) => id))
    const parametri = { idRicovero: bilancio.ospite!.idRicovero, data: bilancio.giorno }
    const voci = await bloccando(() => leggi<VoceIdrica[] | null>(`${BILANCIO}/list`, parametri))
    return voci?.find(
      (voce) =>
        !prima.has(voce.id) &&
        !voce.deletedData &&
        leggiData(voce.data)?.getTime() === dataOraMinuti.getTime() &&
        (voce.introdotto ?? null) === introdotto &&
        (voce.espulso ?? null) === espulso &&
        (voce.note || null) === (note || null),
    )
  }
}
