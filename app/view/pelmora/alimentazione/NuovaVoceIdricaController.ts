import { leggiData } from '@/data/date'
import { leggi } from '@/data/http'
import { FormattaOra, sommaDataOra } from '@/std/date'
import { comprende } from '@/std/differenze'
import { Invio } from '@/std/Invio'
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
  /** The entries that there were when writing began. */
  private readonly prima = new Set(this.zelConfig.bilancio.voci.righe.map(({ id }) => id))
  readonly invio = new Invio<NuovaVoce, VoceIdrica>({
    cerca: () => this.cercaInviate(),
    corrisponde: ({ data, introdotto, espulso, note }, { dataOraMinuti, ...campi }) =>
      leggiData(data)?.getTime() === dataOraMinuti.getTime() &&
      comprende({ introdotto: introdotto ?? 0, espulso: espulso ?? 0, note }, campi),
    annulla: (voce) => this.zelConfig.bilancio.elimina(voce),
  })

  override init() {
    this.riempi({ ora: FormattaOra(adesso()), introdotto: null, espulso: null, note: null })
  }

  /** True when it is saved. */
  readonly conferma = unoAllaVolta(async () => {
    const { ora, introdotto, espulso } = this.record
    if (!this.campiValidi() || !this.scritto({ ...this.originale, ora })) return false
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
    return (await this.invio.salva(voce, () => bilancio.salva(voce))).esito === 'riuscito'
  }

  private async cercaInviate() {
    const { bilancio } = this.zelConfig
    const parametri = { idRicovero: bilancio.ospite!.idRicovero, data: bilancio.giorno }
    const voci = await leggi<VoceIdrica[] | null>(`${BILANCIO}/list`, parametri)
    return voci?.filter(({ id, deletedData }) => !this.prima.has(id) && !deletedData)
  }
}
