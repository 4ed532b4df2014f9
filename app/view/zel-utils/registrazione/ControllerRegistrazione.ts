import { nextTick, watch } from 'vue'
import { leggiData } from '@/data/date'
import type { Parametri } from '@/data/http'
import type { RecordStore } from '@/data/RecordStore'
import type { Ospite } from '@/data/ZEL'
import { puoAnnullare, puoConvalidare, qimGetBlocchi, qimHasBloccoModifica } from '@/std/blocchi'
import { alRitorno } from '@/std/livelli'
import { Messaggio, mostraErrore, msgShowError } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import type { Dove } from '@/std/retrodatazione'
import { zelValidId } from '@/std/valori'
import { eliminaRecord, salvaRecord } from '@/std/salvataggio'
import type { PulsanteFloating } from '@/view/zel-utils/componenti/all/ButtonFloating.vue'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'
import type { Agenda } from './Agenda'
import { Consegna } from './Consegna'
import { DataOra } from './DataOra'
import type { BagVideata } from './Pagina'
import { Testata, type Direzione, type FonteTestata, type RecordTestata } from './Testata'

/** The id of what is not saved yet. */
export const NUOVO = -9999

/** Fields named "_tmp_…" serve the screen alone. */
const senzaTemporanei = (record: object) =>
  Object.fromEntries(Object.entries(record).filter(([nome]) => !nome.startsWith('_tmp_')))

/** What every saved registration carries besides the fields of its form. */
export interface Registrazione {
  id: number
  compilatoreNominativo?: string
  compilatoreFigProf?: string
  [campo: string]: unknown
}

/** A command of the page's floating menu. */
export type Azione = PulsanteFloating

/**
 * The life of a resident's registrations on a screen: find, show, write, save, copy, annul, validate.
 * A screen states its header type, its record store and its own rules; the hooks below have sound defaults.
 */
export abstract class ControllerRegistrazione<T extends { id: number | null }>
  extends ControllerModulo<T, BagVideata>
  implements FonteTestata
{
  abstract readonly store: RecordStore<T>
  abstract readonly tipoTestata: string
  sottoTipoTestata?: string | number
  extraParams?: string
  /** Query parameters of every save. */
  parametriSalva: Parametri = {}
  annullabile = true
  copiabile = true
  convalidaManuale = false
  /** Which rule on past dates holds for a new registration: that of the header, or that of details. */
  dove: Dove = 'testata'
  /** Code under which its registrations are handed over to colleagues, where they can be. */
  tipoConsegna?: string
  /** Where registrations have a validity. */
  agenda?: Agenda

  testata = new Testata(this)
  readonly consegna = new Consegna(this)
  /** The header's record of the registration shown, or none. */
  recordTestata: RecordTestata | null = null
  /** The registration shown as the server sent it: what the form has no field for is read here. */
  registrazione: Registrazione | null = null
  /** Date and time of a registration being written. */
  dataOra: DataOra | null = null
  /** The new registration began as a copy. */
  isCopia = false

  private carichi = 0
  private fase: 'apertura' | 'carica' | 'fallita' | 'pronta' | 'salva' = 'apertura'

  // ---- What a screen may add or change ----

  /** Loads that must end before the first registration is shown. */
  prepara(): void | Promise<void> {}
  /** The form's values from a loaded registration. */
  daRecord(riga: Registrazione): T {
    return this.store.daServer(riga)
  }
  /** What is sent, from the form's values. */
  aRecord(record: T): object {
    return record
  }
  /** True when the form may be saved; it tells the user what is missing. */
  verificaCampiForm(): boolean | Promise<boolean> {
    return this.campiValidi() || this.errori('MSG_CAMPI_OBBLIGATORI')
  }
  nuovoConsentito = true
  /** A new registration is written from its first field on. */
  fuocoSuNuovo = true
  /** Presets of a new registration. */
  suNuovo(): void {}
  dopoCarico(): void {}
  dopoSalva(): void {}
  /** What is shown once a registration is annulled. */
  dopoAnnulla(_id: number): void | Promise<void> {
    return this.aggiornaStore()
  }
  /** The resident without registrations: may one simply start to write? */
  senzaRegistrazione(): 'scrivibile' | 'bloccata' {
    return this.testata.filtro ? 'bloccata' : 'scrivibile'
  }
  /** Which registration the revert button goes back to. */
  get ritorno(): { idTestata?: number } {
    return {}
  }
  /** The question before an annulment, and its title. */
  get domandaAnnulla(): string {
    return this.consegna.domandaAnnulla
  }
  titoloAnnulla = 'ANNULLA_RECORD'
  /** The page's floating menu; a screen adds its own to these. */
  get azioni(): Azione[] {
    const mostrata = this.recordTestata !== null
    return [
      {
        id: 'BtnCopia',
        icona: 'copia',
        etichetta: 'Copia',
        visibile: this.copiabile && mostrata && this.scrivibile && this.nuovoConsentito,
        comando: () => this.copia(),
      },
      {
        id: 'BtnAnnulla',
        icona: 'cestino',
        etichetta: 'Annulla registrazione',
        visibile: this.annullabile && this.scrivibile && mostrata && puoAnnullare(this.recordTestata!),
        comando: () => void this.annulla(),
      },
      {
        id: 'BtnConvalidaManuale',
        icona: 'convalida',
        etichetta: 'Convalida',
        visibile: this.convalidaManuale && this.scrivibile && mostrata && puoConvalidare(this.recordTestata!),
        comando: () => void this.convalida(),
      },
      this.consegna.azione,
      ...(this.agenda ? [this.agenda.azione] : []),
    ]
  }

  /** The page's main buttons: new, or confirm and revert while something is written. */
  get pulsanti(): PulsanteFloating[] {
    if (this.dirty)
      return [
        { id: 'BtnConferma', icona: 'conferma', etichetta: 'Conferma', comando: () => void this.conferma() },
        { id: 'BtnRipristina', icona: 'ripristina', etichetta: 'Ripristina', comando: () => void this.ripristina() },
      ]
    const visibile = this.puoNuovo && !this.inAndamento
    return [{ id: 'BtnNuovo', icona: 'aggiungi', etichetta: 'Nuova registrazione', visibile, comando: () => this.nuovo() }]
  }

  // ---- What is so at this moment ----

  get pagina() {
    return this.zelConfig.controllerPageStd
  }
  /** The resident on the page: the one whose name is shown is the one written to. */
  get ospite(): Ospite | null {
    return this.pagina.anagraficaCorrente
  }
  get scrivibile() {
    return this.pagina.permesso === 'S'
  }
  /** What is on screen is not saved yet. */
  get nuova() {
    return this.dirty && !zelValidId(this.record.id)
  }
  /** A tab that only looks back is open: there is nothing to write, and the header waits. */
  get inAndamento() {
    return false
  }
  /** A registration is on its way to the screen. */
  get inCarico() {
    return this.fase === 'apertura' || this.fase === 'carica'
  }
  /** Which registrations there are is not known: an empty form would lie. */
  get fallita() {
    return this.fase === 'fallita'
  }
  get blocco() {
    return this.recordTestata && qimGetBlocchi(this.recordTestata.tipoBlocco)
  }
  /** Parts of a shared registration stay open to operators other than its compiler. */
  get modificaTerzi() {
    return this.scrivibile && !this.inCarico && this.blocco?.tipo === 'SOME'
  }
  override get bloccato() {
    if (!this.scrivibile || this.inCarico || this.fallita) return true
    if (this.recordTestata) return qimHasBloccoModifica(this.recordTestata.tipoBlocco)
    return !this.nuova && this.senzaRegistrazione() === 'bloccata'
  }
  get puoNuovo() {
    return this.scrivibile && !this.dirty && !this.inCarico && !this.fallita && this.nuovoConsentito
  }
  /** The header's controls wait while something is written. */
  get testataFerma() {
    return this.dirty || this.inCarico || this.inAndamento
  }

  // ---- Life ----

  override async init() {
    this.record = this.store.vuoto()
    this.pagina.controller = this
    watch(
      () => this.nuova,
      (nuova) => void (nuova ? this.iniziaDataOra() : (this.dataOra = null)),
    )
    watch(
      () => this.ospite,
      () => this.cambioOspite(),
    )
    alRitorno(() => {
      if (!this.dirty && this.fase === 'pronta') void this.aggiornaStore({ idTestata: this.recordTestata?.id })
    })
    try {
      await this.prepara()
    } catch (errore) {
      mostraErrore(errore)
      return
    }
    await this.comincia()
  }

  /** What a page opens with, and again for another resident: the newest registration, or on an action page a new one. */
  private async comincia() {
    if (this.pagina.zelConfig.tipo === 1) return this.aggiornaStore()
    this.fase = 'pronta'
    this.nuovo()
  }

  /** Another resident: nothing of the former one stays on screen while the new one's registrations load. */
  cambioOspite() {
    this.mostra(null, null)
    void this.comincia()
  }

  /** Shows the resident's newest registration, or the one asked for. */
  aggiornaStore(verso: { idTestata?: number; al?: Date } = {}) {
    const idTestata = verso.idTestata ?? this.pagina.zelConfig.idTestata
    return this.carica((ospite) => this.testata.cerca(ospite, { ...verso, idTestata }))
  }

  naviga(direzione: Direzione) {
    const da = this.recordTestata
    if (!da || this.testataFerma || (direzione === 'sinistra' ? da.first : da.last) === 'T') return
    return this.carica((ospite) => this.testata.accanto(ospite, da, direzione))
  }

  /**
   * Finds a registration and shows it with its header, both at once. A newer load makes this one void,
   * so a late reply never stands under another resident's name. Finding `undefined` leaves things as they are.
   */
  private async carica(trova: (ospite: Ospite) => Promise<RecordTestata | null | undefined>) {
    const mio = ++this.carichi
    const ospite = this.ospite
    if (!ospite) return
    this.fase = 'carica'
    try {
      const testata = await trova(ospite)
      const righe = testata ? await this.store.carica(this.parametriCarica(testata)) : []
      if (mio !== this.carichi) return
      if (testata !== undefined) this.mostra(testata, (righe[0] as Registrazione) ?? null)
      this.fase = 'pronta'
    } catch (errore) {
      if (mio !== this.carichi) return
      this.fase = this.recordTestata ? 'pronta' : 'fallita'
      mostraErrore(errore)
    }
  }

  parametriCarica(testata: RecordTestata): Parametri {
    return { id: testata.id }
  }

  private mostra(testata: RecordTestata | null, riga: Registrazione | null) {
    this.isCopia = false
    this.recordTestata = testata
    this.registrazione = riga
    this.riempi(riga ? this.daRecord(riga) : this.store.vuoto())
    this.dopoCarico()
  }

  private async iniziaDataOra() {
    this.dataOra = null
    const dataOra = await DataOra.adesso(this.dove)
    if (this.nuova) this.dataOra ??= dataOra
  }

  // ---- Commands ----

  nuovo() {
    if (!this.puoNuovo) return
    this.mostra(null, null)
    this.record.id = NUOVO
    this.suNuovo()
    if (this.fuocoSuNuovo) void nextTick(() => [...this.campi][0]?.fuoco())
  }

  copia() {
    if (!this.puoNuovo) return
    this.recordTestata = this.registrazione = null
    this.isCopia = true
    this.record.id = NUOVO
  }

  /** Gives up what was typed. */
  ripristina() {
    this.fotografa()
    return this.aggiornaStore(this.ritorno)
  }

  async conferma() {
    if (this.fase !== 'pronta') return
    if (!this.ospite) return void msgShowError('', 'MSG_OSPITE_OBBLIGATORIO')
    this.fase = 'salva'
    try {
      await this.salvaForm(this.ospite)
    } catch (errore) {
      mostraErrore(errore)
    } finally {
      if (this.fase === 'salva') this.fase = 'pronta'
    }
  }

  private async salvaForm({ idRicovero }: Ospite) {
    if (!(await this.verificaCampiForm())) return
    const nuova = !zelValidId(this.record.id)
    if (nuova) this.dataOra ??= await DataOra.adesso(this.dove)
    const data = nuova ? this.dataOra!.valore : leggiData(this.recordTestata!.data)!
    const compilatore = idOperatore()
    const campi = senzaTemporanei({ ...this.aRecord(this.record), ...this.agenda?.conIlSalvataggio })
    const record = { idRicovero, compilatore, data, ...campi }
    const busta = await salvaRecord<{ id?: number }>(this.store.indirizzo(nuova ? 'new' : 'update'), record, {
      parametri: this.parametriSalva,
    })
    if (!busta) return
    // Known at once: should the reload fail, a further save must not create it again.
    if (nuova) this.record.id = busta.data?.id ?? this.record.id
    this.fotografa()
    this.dopoSalva()
    await this.aggiornaStore({ idTestata: this.record.id ?? undefined, al: data })
  }

  async annulla() {
    if (this.fase !== 'pronta') return
    const id = this.record.id
    if (!zelValidId(id)) return void Messaggio('ATTENZIONE', 'NESSUNA_REGISTRAZIONE_SELEZIONATA')
    const domanda = { titolo: this.titoloAnnulla, testo: this.domandaAnnulla }
    if (await eliminaRecord(this.store.indirizzo('delete'), { id }, domanda)) await this.dopoAnnulla(id!)
  }

  async convalida() {
    const id = this.recordTestata?.id
    if (this.fase !== 'pronta' || !id) return
    try {
      const idTestata = (await this.store.convalida({ id })) ?? id
      await this.aggiornaStore({ idTestata })
    } catch (errore) {
      mostraErrore(errore)
    }
  }
}
