import { nextTick, watch } from 'vue'
import { leggiData } from '@/data/date'
import type { Parametri } from '@/data/http'
import type { Ospite } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { Messaggio, mostraErrore } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import type { Dove } from '@/std/retrodatazione'
import { eliminaRecord, salvaRecord } from '@/std/salvataggio'
import { zelValidId } from '@/std/valori'
import type { PulsanteFloating } from '@/view/zel-utils/componenti/all/ButtonFloating.vue'
import type { Agenda } from './Agenda'
import { Consegna } from './Consegna'
import { ControllerStorico, type Registrazione } from './ControllerStorico'
import { DataOra } from './DataOra'
import { azioniRegistrazione, pulsantiRegistrazione } from './pulsanti'
import type { RecordTestata } from './Testata'

export type { Registrazione }

/** The id of what is not saved yet. */
export const NUOVO = -9999

/** Fields named "_tmp_…" serve the screen alone. */
const senzaTemporanei = (record: object): Record<string, unknown> =>
  Object.fromEntries(Object.entries(record).filter(([nome]) => !nome.startsWith('_tmp_')))

/** A command of the page's floating menu. */
export type Azione = PulsanteFloating

/**
 * The life of a resident's registrations on a screen: besides being shown they are written, saved, copied, annulled, validated.
 * A screen states its header type, its record store and its own rules; the hooks have sound defaults.
 */
export abstract class ControllerRegistrazione<T extends { id: number | null }> extends ControllerStorico<T> {
  /** Query parameters of every save. */
  parametriSalva: Parametri = {}
  annullabile = true
  copiabile = true
  convalidaManuale = false
  nuovoConsentito = true
  /** Which rule on past dates holds for a new registration: that of the header, or that of details. */
  dove: Dove = 'testata'
  /** Code under which its registrations are handed over to colleagues, where they can be. */
  tipoConsegna?: string
  readonly consegna = new Consegna(this)
  /** Where registrations have a validity. */
  agenda?: Agenda

  /** Date and time of a new registration, until the header tells them. */
  dataOra: DataOra | null = null
  /** The new registration began as a copy. */
  isCopia = false
  /** Id of what was on screen when a new registration was begun. */
  precedente?: number

  // ---- What a screen may add or change ----

  /** Presets of a new registration. */
  suNuovo(): void {}
  /** A new registration is written from its first empty field on. */
  fuocoSuNuovo = true
  /** True when the form may be saved; it tells the user what is missing. */
  verificaCampiForm(): boolean | Promise<boolean> {
    return this.campiValidi() || this.errori('MSG_CAMPI_OBBLIGATORI')
  }
  /** What is sent, from the form's values; whose registration it is and of when, the page and its header tell. */
  aRecord(record: T): object {
    return record
  }
  dopoSalva(): void {}
  /** Which registration the revert button goes back to. */
  get ritorno(): { idTestata?: number } {
    return {}
  }
  /** The question before an annulment, and its title. */
  get domandaAnnulla(): string {
    return this.consegna.domandaAnnulla
  }
  titoloAnnulla = 'ANNULLA_RECORD'
  /** What is shown once a registration is annulled. */
  dopoAnnulla(_id: number): void | Promise<void> {
    return this.aggiornaStore()
  }
  /** The page's main buttons, and its floating menu; a screen adds its own to these. */
  get pulsanti(): PulsanteFloating[] {
    return pulsantiRegistrazione(this)
  }
  get azioni(): Azione[] {
    return azioniRegistrazione(this)
  }

  get puoNuovo() {
    return this.conTestata && this.scrivibile && this.aperta && !this.dirty && this.nuovoConsentito
  }

  // ---- Life ----

  override init() {
    this.pagina.controller = this
    watch(
      () => this.nuova && this.record,
      (scritta) => {
        if (scritta) void this.iniziaDataOra(scritta as T)
        else if (!zelValidId(this.record.id)) this.dataOra = null
      },
    )
    return super.init()
  }

  private async iniziaDataOra(scritta: T) {
    const dataOra = await DataOra.adesso(this.dove)
    if (this.nuova && this.record === scritta) this.dataOra ??= dataOra
  }

  protected override async comincia() {
    if (this.conTestata) return super.comincia()
    await this.carica(async () => null)
    if (this.fase !== 'pronta') return
    // What is preset here is no change yet: the resident can still be changed.
    this.suNuovo()
    this.fotografa()
  }

  protected override mostra(testata: RecordTestata | null, riga: Registrazione | null) {
    this.dataOra = null
    this.isCopia = false
    this.precedente = undefined
    super.mostra(testata, riga)
  }

  // ---- Commands ----

  nuovo() {
    if (this.fase !== 'pronta' || !this.puoNuovo) return
    const mostrata = this.recordTestata?.id
    this.mostra(null, null)
    this.precedente = mostrata
    this.record.id = NUOVO
    this.suNuovo()
    if (this.fuocoSuNuovo) void nextTick(() => [...this.campi].find((campo) => campo.daScrivere())?.fuoco())
  }

  copia() {
    if (this.fase !== 'pronta' || !this.puoNuovo) return
    this.precedente = this.recordTestata?.id
    this.recordTestata = this.registrazione = null
    this.isCopia = true
    this.record.id = NUOVO
  }

  /** Gives up what was typed, at once: it must not look saved should the reload fail. */
  ripristina() {
    if (this.fase !== 'pronta') return
    const { ritorno } = this
    if (this.recordTestata) this.riempi(this.originale as T)
    else this.mostra(null, null)
    return this.conTestata ? this.aggiornaStore(ritorno) : this.comincia()
  }

  /** Carries out one command at a time, and gives the form back whatever comes of it. */
  private async esegui(comando: () => Promise<unknown>) {
    if (this.fase !== 'pronta') return
    this.fase = 'comando'
    try {
      await comando()
    } catch (errore) {
      mostraErrore(errore)
    } finally {
      if (this.fase === 'comando') this.fase = 'pronta'
    }
  }

  conferma() {
    return this.esegui(async () => {
      if (await this.verificaCampiForm()) await this.salva(this.ospite!)
    })
  }

  private async salva({ idRicovero }: Ospite) {
    const nuova = !zelValidId(this.record.id)
    if (nuova) this.dataOra ??= await bloccando(() => DataOra.adesso(this.dove))
    if (nuova && (await this.dataOra!.correggiFuturo())) return
    const data = nuova ? this.dataOra!.valore : leggiData(this.recordTestata!.data)!
    const campi = senzaTemporanei({ ...this.aRecord(this.record), ...this.agenda?.conIlSalvataggio })
    const record = { ...campi, idRicovero, compilatore: campi.compilatore ?? idOperatore(), data }
    const busta = await salvaRecord<Partial<Registrazione>>(this.store.indirizzo(nuova ? 'new' : 'update'), record, {
      parametri: this.parametriSalva,
    })
    if (!busta) return
    // Known at once: should the reload fail, a further save must not create it again.
    if (nuova) this.record.id = busta.data?.id ?? null
    this.fotografa()
    this.dopoSalva()
    if (this.conTestata) await this.aggiornaStore({ idTestata: this.record.id ?? undefined, al: data })
    else this.mostra(null, { ...record, ...busta.data } as Registrazione)
  }

  annulla() {
    return this.esegui(async () => {
      const { id } = this.record
      if (!zelValidId(id)) return Messaggio('ATTENZIONE', 'NESSUNA_REGISTRAZIONE_SELEZIONATA')
      const domanda = { titolo: this.titoloAnnulla, testo: this.domandaAnnulla }
      if (await eliminaRecord(this.store.indirizzo('delete'), { id }, domanda)) await this.dopoAnnulla(id!)
    })
  }

  convalida() {
    return this.esegui(async () => {
      const id = this.recordTestata?.id
      if (id) await this.aggiornaStore({ idTestata: (await bloccando(() => this.store.convalida({ id }))) ?? id })
    })
  }
}

/** A record screen, of no matter which record. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each screen has a record of its own
export type SchermoRegistrazione = ControllerRegistrazione<any>
