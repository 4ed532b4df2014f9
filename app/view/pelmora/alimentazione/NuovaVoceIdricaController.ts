import { leggiData } from '@/data/date'
import { leggi } from '@/data/http'
import { FormattaOra, sommaDataOra } from '@/std/date'
import { comprende } from '@/std/differenze'
import { Invio } from '@/std/Invio'
import { mostraErrore } from '@/std/messaggi'
import { adesso, oggi } from '@/std/oggi'
import { unoAllaVolta } from '@/std/ordine'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { BILANCIO, type BilancioIdricoController, type NuovaVoce, type VoceIdrica } from './BilancioIdricoController'

interface Voce {
  ora: string | null
  introdotto: number | null
  espulso: number | null
  note: string | null
}

/** How long before its time a glass may be noted, in milliseconds. */
const ANTICIPO = 3_600_000
const aVenire = (quando: Date) => quando.getTime() > adesso().getTime() + ANTICIPO

/** An entry of today's fluids while it is written. */
export class NuovaVoceIdricaController extends ControllerModulo<Voce, { bilancio: BilancioIdricoController }> {
  /** The entries that there were when writing began. */
  private readonly prima = new Set(this.zelConfig.bilancio.voci.righe.map(({ id }) => id))
  readonly invio = new Invio<NuovaVoce, VoceIdrica>({
    cerca: (voce) => this.cercaInviate(voce),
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
    if (aVenire(this.quando))
      return this.errori(`Si registra solo la giornata di oggi, e le ${this.record.ora} devono ancora venire`)
    try {
      return await this.salva()
    } catch (errore) {
      mostraErrore(errore)
      return false
    }
  })

  /** Today; or the day on screen, which was today's when writing began, where that time is still to come. */
  private get quando() {
    const { ora } = this.record
    const diOggi = sommaDataOra(oggi(), ora)
    return aVenire(diOggi) ? sommaDataOra(this.zelConfig.bilancio.giorno, ora) : diOggi
  }

  private async salva() {
    const { bilancio } = this.zelConfig
    const { ora, ...campi } = this.record
    const voce = { ...campi, dataOraMinuti: this.quando }
    return (await this.invio.salva(voce, () => bilancio.salva(voce))).esito === 'riuscito'
  }

  private async cercaInviate({ dataOraMinuti }: NuovaVoce) {
    const parametri = { idRicovero: this.zelConfig.bilancio.ospite!.idRicovero, data: sommaDataOra(dataOraMinuti, '00:00') }
    const voci = await leggi<VoceIdrica[] | null>(`${BILANCIO}/list`, parametri)
    return voci?.filter(({ id, deletedData }) => !this.prima.has(id) && !deletedData)
  }
}
