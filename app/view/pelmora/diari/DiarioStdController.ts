import { RecordStore } from '@/data/RecordStore'
import { Messaggio } from '@/std/messaggi'
import { traduci } from '@/std/traduci'
import { STATO_CONSEGNA } from '@/view/zel-utils/registrazione/Consegna'
import { ControllerRegistrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { testoConsegna } from './consegna'
import { diario, NOMI_SEGNI, perSegno, SEGNI, type Diario } from './Diario'
import { leggiAnalisi, leggiTipoDiario, type CampiAbilitati } from './TipoDiario'

const OPZIONI = 'opzioni di questo tipo di diario'

/** What the screens that write diaries share: the type of diary, its options, what is checked and what is saved. */
export abstract class DiarioStdController extends ControllerRegistrazione<Diario> {
  tipoTestata = 'Diari'
  /** The type of diary. */
  override sottoTipoTestata = this.pagina.zelConfig.idModuloPrg
  store = new RecordStore(diario, '/zel/qim/vz/ws/diari')

  /** What the type of diary offers; only a text, as long as it is not known. */
  campiAbilitati: CampiAbilitati = {}
  colore?: string
  /** True while the options are on screen. */
  pnlOpzioni = false
  private analisiLette = false
  /** Whoever has just given up a diary is not asked at once for the options of the next one. */
  protected ripristinata = false

  // ---- What is so at this moment ----

  get titolo() {
    return traduci(this.pagina.zelConfig.nomeVideata)
  }
  /** A new diary of this type has something to choose before it can be saved. */
  private get opzioniObbligatorie() {
    return Boolean(this.campiAbilitati.turno || this.campiAbilitati.tipologia)
  }
  private get opzioniComplete() {
    const { turno, tipologiaObbligatoria } = this.campiAbilitati
    return (!turno || this.record.turno !== null) && (!tipologiaObbligatoria || this.record.tipologia !== null)
  }
  /** What the diary on screen is marked with. */
  get segni() {
    return NOMI_SEGNI.filter((segno) => this.record[segno] === 'T').map((segno) => SEGNI[segno])
  }
  /** A reserved diary can't be handed over to anybody. */
  override get consegnabile() {
    return this.registrazione?.riservato !== 'T'
  }

  // ---- Life ----

  override prepara(): void | Promise<void> {
    return this.aParte(OPZIONI, async () => {
      const { campiAbilitati, tipoConsegna, colore } = await leggiTipoDiario(this.sottoTipoTestata)
      Object.assign(this.campiAbilitati, campiAbilitati)
      this.tipoConsegna = tipoConsegna
      this.colore = colore
    })
  }

  override dopoCarico() {
    const { record } = this
    this.consegna.parametri = {
      filtriPerson: () => [
        { name: 'diario', label: 'DIARIO', checked: true },
        { name: 'indicazioniAss', label: 'INDICAZIONI_ASSISTENZIALI', checked: true },
      ],
      compilaNoteConsegna: (scelte: Record<string, boolean>) => testoConsegna(record, scelte),
      showAllegati: true,
      campiNascosti: (['eventoEvidenzia', 'indicazioniAss'] as const).filter((campo) => !record[campo] || record[campo] === 'F'),
    }
  }

  override suNuovo() {
    if (this.opzioniObbligatorie && !this.ripristinata) this.apriOpzioni()
  }

  override inBreve() {
    return this.record.note ?? ''
  }

  override async ripristina() {
    this.ripristinata = true
    await super.ripristina()
    this.ripristinata = false
  }

  apriOpzioni() {
    this.pnlOpzioni = true
    if (this.analisiLette) return
    this.analisiLette = true
    void this.aParte('analisi che il diario alimenta', async () => Object.assign(this.campiAbilitati, await leggiAnalisi()))
  }

  /** Back to the text, which is where writing goes on. */
  chiudiOpzioni() {
    this.pnlOpzioni = false
    if (!this.record.note) this.scriviDaCapo()
  }

  // ---- How it is saved ----

  override async verificaCampiForm() {
    if (!this.record.note?.trim()) return this.senzaErrori('MSG_CAMPO_TESTO_DIARIO')
    // Without the options the diary would be saved as text alone, which the server may refuse.
    await this.serve(OPZIONI)
    if (!this.opzioniComplete) {
      this.mostraErrori = true
      this.apriOpzioni()
      return this.senzaErrori('MSG_CAMPI_OBBLIGATORI')
    }
    await this.serve(STATO_CONSEGNA)
    return !this.consegna.esiste || (await Messaggio('ATTENZIONE', 'MSG_MODIFICADIARIO')) === 'ok'
  }

  override aRecord(record: Diario): object {
    return { ...record, ...perSegno((segno) => (record[segno] === 'T' ? 'T' : null)), idTipoDiario: this.sottoTipoTestata }
  }
}
