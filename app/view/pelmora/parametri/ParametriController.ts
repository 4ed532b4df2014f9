import { leggiData } from '@/data/date'
import { leggi, ZelRootServer } from '@/data/http'
import { numero, RecordStore, testo, type RecordDi } from '@/data/RecordStore'
import { ZEL, type Permesso } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { apri, choseNextLevel, livelli } from '@/std/livelli'
import { avviso, Messaggio, mostraErrore } from '@/std/messaggi'
import { traduci } from '@/std/traduci'
import { esisteVideata } from '@/std/videate'
import type { PulsanteFloating } from '@/view/zel-utils/componenti/all/ButtonFloating.vue'
import {
  leggiImpostazioni,
  leggiPermessi,
  leggiUlterioriAbilitati,
  serverAggiornato,
  type ImpostazioniParametri,
  type Lato,
} from '@/view/zel-utils/parametri/impostazioni'
import { misure, PARAMETRI, type NomeParametro } from '@/view/zel-utils/parametri/parametri'
import { apriPagina } from '@/view/zel-utils/registrazione/apriPagina'
import { ControllerRegistrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import type { RecordTestata } from '@/view/zel-utils/registrazione/Testata'
import { testoConsegna, type OpzioniConsegna } from './consegna'
import { contiene, GRAFICI, SCHEDE, schedaIniziale, visitaVuota, type GruppoParametri, type NomeGrafico } from './schede'
import type { ScalaDolore } from './scaleDolore'

const visita = { id: numero, ...misure, note: testo }
type Visita = RecordDi<typeof visita>

const WS = `${ZelRootServer}/zel/qim/vz/ws`

/** A value that the server finds out of range. */
interface Avviso {
  /** Its field, in capitals. */
  codice: string
  extra: string | null
}

/** What the overview of the ward adds to the page that it opens for one parameter of a resident. */
interface BagRilevazione extends BagPagina {
  fromRilevazione?: boolean
  parametro?: string
  rilevazioneController?: { cerca(): unknown }
}

/** The vital and clinical parameters of a resident, visit by visit. */
export class ParametriController extends ControllerRegistrazione<Visita> {
  tipoTestata = 'Visite'
  store = new RecordStore(visita, '/zel/qim/vz/ws/parametri/visite')
  override tipoConsegna = 'V'
  override parametriSalva = { mobile: true }
  override copiabile = false

  permessi: Record<Lato, Permesso> = { V: 'L', C: 'L' }
  /** Nothing for a profile that was never set up. */
  impostazioni: ImpostazioniParametri | null = null
  conUlteriori = false
  avvisi: readonly Avviso[] = []
  finestra: 'note' | 'mews' | null = null

  /** The tab that the user has opened for the visit on screen. */
  private scheda?: string
  private idMostrato?: number | null
  /** The weight and height that the BMI was last asked for. */
  private misurati: Pick<Visita, 'peso' | 'altezza'> = { peso: null, altezza: null }
  private bmiInArrivo: Promise<void> | undefined

  // ---- Settings, none of which keeps the visits waiting ----

  override prepara() {
    this.consegna.parametri = {
      filtriPerson: () => [
        { name: 'parametri', label: 'PARAMETRI', checked: true },
        { name: 'noteCheck', label: 'NOTE', checked: Boolean(this.record.note) },
      ],
      compilaNoteConsegna: (scelte: OpzioniConsegna) =>
        testoConsegna(this.record, this.permessi, (campo) => Boolean(this.avviso(campo)), scelte),
    }
    void this.caricaPermessi()
    void this.caricaImpostazioni()
    void this.caricaUlteriori()
  }

  private async caricaPermessi() {
    this.permessi = await leggiPermessi()
    this.nuovoConsentito = Object.values(this.permessi).includes('S')
  }
  private async caricaImpostazioni() {
    this.impostazioni = await leggiImpostazioni()
  }
  private async caricaUlteriori() {
    this.conUlteriori = await leggiUlterioriAbilitati()
  }

  get abilitaMews() {
    return this.impostazioni?.skMews === 'T'
  }
  /** Of the visit on screen: a new one has no score yet. */
  get punteggioMews() {
    return numero(this.registrazione?.punteggioMews)
  }
  private mostrato(quale: keyof ImpostazioniParametri) {
    return !this.impostazioni || this.impostazioni[quale] === 'T'
  }
  private readonly condizioni: Partial<Record<NomeParametro, () => boolean>> = {
    inr: () => serverAggiornato() !== false,
    testAlcool: () => this.mostrato('visualizzaTestAlcool'),
    testDroghe: () => this.mostrato('visualizzaTestDroghe'),
    testDrogheDescr: () => this.mostrato('visualizzaTestDroghe') && this.record.testDroghe === 1,
    testGravidanza: () => this.mostrato('visualizzaGravidanza'),
    ulterioriParametri: () => this.conUlteriori,
  }
  visibile(campo: NomeParametro) {
    return this.condizioni[campo]?.() ?? true
  }

  // ---- What is so at this moment ----

  /** The tab that the user has opened for this visit, else the one where it begins. */
  get tab() {
    if (this.scheda) return this.scheda
    const daRilevare = SCHEDE.find(({ gruppi }) => gruppi.some((gruppo) => this.daRilevare(gruppo)))
    return daRilevare?.nome ?? schedaIniziale(this.permessi, this.registrazione && this.originale)
  }
  set tab(scheda: string) {
    this.scheda = scheda
  }

  private get rilevazione(): BagRilevazione {
    return this.pagina.zelConfig
  }
  /** The user was sent here to record what is in this group. */
  daRilevare(gruppo: GruppoParametri) {
    const { fromRilevazione, parametro } = this.rilevazione
    return Boolean(fromRilevazione && parametro && contiene(gruppo, parametro))
  }

  /** A value that was changed is no longer the one that the server spoke of. */
  override avviso(campo: string) {
    const detto = this.avvisi.find(({ codice }) => codice === campo.toUpperCase())
    const nome = campo as keyof Visita
    return detto && this.record[nome] === this.originale?.[nome] ? detto.extra || 'WARNING' : undefined
  }

  /** A chart shows what is saved; annulled visits are not part of it. */
  get conGrafici() {
    return !this.dirty && Boolean(this.blocco && this.blocco.tipo !== 'DEL')
  }

  override get pulsanti(): PulsanteFloating[] {
    const { note } = this.record
    const nota: PulsanteFloating = {
      id: 'BtnNote',
      icona: note ? 'nota' : 'notaNuova',
      etichetta: note ? 'Nota della visita' : 'Aggiungi una nota',
      visibile: Boolean(note) || !this.bloccato,
      comando: () => (this.finestra = 'note'),
    }
    return [...super.pulsanti, nota]
  }

  // ---- Life ----

  override parametriCarica({ id }: RecordTestata) {
    return { id, idProfiloPwdDeQim: ZEL.parametriGenerali.idProfiloPwdDeQim }
  }

  override async aggiornaStore(verso?: { idTestata?: number; al?: Date }) {
    await super.aggiornaStore(verso)
    if (this.rilevazione.fromRilevazione) this.nuovo()
  }

  override dopoCarico() {
    const { peso, altezza, id } = this.record
    this.misurati = { peso, altezza }
    // The same visit again, after a save or a look at its chart: the user stays where he was.
    if (id === null || id !== this.idMostrato || this.scheda === 'TabWarning') this.scheda = undefined
    this.idMostrato = id
    void this.caricaAvvisi()
  }

  private async caricaAvvisi() {
    this.avvisi = []
    const { registrazione, ospite } = this
    if (!registrazione) return
    const avvisi = await leggi<Avviso[] | null>(`${WS}/warning/check`, {
      progVisita: registrazione.id,
      dataVisita: leggiData(registrazione.data),
      idRicovero: ospite?.idRicovero,
      idProfilo: ZEL.parametriGenerali.idProfiloQim,
    }).catch(() => null)
    if (registrazione === this.registrazione) this.avvisi = avvisi ?? []
  }

  override ripristina() {
    this.rilevazione.fromRilevazione = false
    return super.ripristina()
  }

  override dopoSalva() {
    this.idMostrato = this.record.id
    if (!this.rilevazione.fromRilevazione) return
    this.rilevazione.fromRilevazione = false
    this.rilevazione.rilevazioneController?.cerca()
  }

  // ---- What is typed, and how it is saved ----

  cambiato(campo: NomeParametro) {
    if (campo === 'testDroghe' && this.record.testDroghe !== 1) this.record.testDrogheDescr = null
  }

  async lasciato(campo: NomeParametro) {
    if (campo !== 'peso' && campo !== 'altezza') return
    const { record } = this
    if (campo === 'altezza' || !record.peso || record.peso <= PARAMETRI.peso.max!) return this.calcolaBmi()
    await Messaggio('ATTENZIONE', `${traduci('PESO')} ${traduci('NON_VALIDO')}`)
    record.peso = record.bmi = null
  }

  /** The server works the BMI out whenever weight or height have changed. */
  private calcolaBmi() {
    const { peso, altezza } = this.record
    if (peso !== this.misurati.peso || altezza !== this.misurati.altezza) {
      this.misurati = { peso, altezza }
      this.bmiInArrivo = this.leggiBmi()
    }
    return this.bmiInArrivo
  }

  private async leggiBmi() {
    const { record, originale, ospite } = this
    const { peso, altezza } = record
    if (peso === originale?.peso && altezza === originale.altezza) record.bmi = originale.bmi
    else if (peso === null && altezza === null) record.bmi = null
    else {
      try {
        const misurati = { peso: peso ?? undefined, altezza: altezza ?? undefined }
        const bmi = await leggi<number | null>(`${WS}/parametri/visite/bmi`, { idRicovero: ospite?.idRicovero, ...misurati })
        // Meanwhile another visit may be on screen, or another weight.
        if (bmi && record === this.record && peso === record.peso && altezza === record.altezza) record.bmi = numero(bmi)
      } catch (errore) {
        mostraErrore(errore)
      }
    }
  }

  override async verificaCampiForm() {
    if (visitaVuota(this.record, this.permessi)) return this.errori('MSG_SCHEDA_PARAMETRI_VUOTA')
    if (!(await super.verificaCampiForm())) return false
    // The weight may have been typed last, and its field never left.
    await bloccando(async () => this.calcolaBmi())
    return true
  }

  override aRecord({ inr, ulterioriParametri, ...visita }: Visita) {
    return {
      ...visita,
      ...(serverAggiornato() !== false && { inr, ulterioriParametri }),
      notePeso: null,
      // The server puts the score in place of this number.
      mews: this.abilitaMews ? '-999' : null,
    }
  }

  // ---- Further pages ----

  apriGrafico(nome: NomeGrafico) {
    const { ospite, pagina, recordTestata } = this
    if (!this.conGrafici || !recordTestata || !ospite) return
    void apriPagina({
      percorsoVideata: 'VZ.parametri.Grafico',
      nomeVideata: `${traduci('GRAFICO')} ${traduci(GRAFICI[nome])}`,
      permesso: pagina.permesso,
      anagraficaExtra: ospite,
      parametro: nome,
      dataRegistrazione: leggiData(recordTestata.data),
    })
  }

  apriScala({ titolo, pagina }: ScalaDolore) {
    if (!esisteVideata(pagina.percorsoVideata)) return avviso('Videata non gestita')
    apri(choseNextLevel(livelli.attivo), 'Generali.arch.pageStd.PageStd', {
      tipo: 1,
      nomeVideata: titolo,
      permesso: this.pagina.permesso,
      anagraficaExtra: this.ospite,
      fromAzioni: true,
      ...pagina,
    })
  }
}
