import { inRighe, ZelRootServer } from '@/data/http'
import { FormattaData } from '@/std/date'
import { msgShowError } from '@/std/messaggi'
import { compilatoreDi } from '@/std/operatore'
import { eliminaRecord } from '@/std/salvataggio'
import { leggiScelte } from '@/std/scelteMultiple'
import { accosta } from '@/std/testi'
import { traduci } from '@/std/traduci'
import { leggiOspite } from '@/view/generali/listaOspiti/ospiti'
import { leggiDiariScrivibili } from '@/view/generali/menuFascicolo/voci'
import type { Apritore, BagPortlet } from '@/view/generali/panelPortlet/PanelPortletController'
import { quandoDi } from '@/view/pelmora/menuAzioni/attivita/ril/righe'
import { leggiEsitiQualitativi, leggiOperatori } from '@/view/zel-utils/attivita/Attivita'
import type { BagRilevazione, Rilevazione } from '@/view/zel-utils/attivita/Rilevazione'
import type { PulsanteFloating } from '@/view/zel-utils/pulsanti/ButtonFloating.vue'
import { ESITI } from '@/view/zel-utils/attivita/esiti'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { BagVideata } from '@/view/zel-utils/registrazione/Pagina'
import { leggiDiarioRilevazione, type DiarioRilevazione } from './DiarioEsito'

const WS = `${ZelRootServer}/zel/qim/vz/ws`

type Bag = BagVideata & BagRilevazione

/** What became of an activity: to be read, annulled, and completed with a diary note. */
export class DettSommAttivitaReadOnlyController extends ControllerVideata<object, Bag> implements Apritore {
  /** What can be said of the outcome besides. */
  esitiQualitativi: string[] = []
  /** Those who were in charge. */
  operatori: string[] = []
  /** Null when there is no note, undefined until that is known. */
  diario?: DiarioRilevazione | null
  /** The diaries that can be written, while one is being chosen. */
  sceltaDiario: BagPortlet | null = null

  override init() {
    void super.init()
    const { esitiQualitativi, inCaricoA } = this.recordEvent
    const qualitativi = leggiScelte(esitiQualitativi)
    const inCarico = leggiScelte(inCaricoA)
    if (qualitativi.length) void this.aParte('esiti qualitativi', () => this.mostraEsitiQual(qualitativi))
    if (inCarico.length) void this.aParte('operatori', () => this.caricaOperatori(inCarico))
    this.leggiDiario()
  }

  get recordEvent() {
    return (this.zelConfig.unplannedRecordEvent ?? this.zelConfig.record) as Rilevazione & { id: number }
  }
  get activityAna() {
    return this.zelConfig.activityAna
  }
  /** The selected resident, whose record may be closed, may be another one than the recording's. */
  override get scrivibile() {
    return this.pagina.zelConfig.permesso === 'S'
  }

  // ---- What it shows ----

  get quando() {
    return quandoDi(this.recordEvent)
  }

  get esito() {
    const { esito, effettuata } = this.recordEvent
    const { icona, colore } = ESITI[effettuata ?? ''] ?? { icona: 'daSomministrare' as const, colore: 'var(--azzurro)' }
    return { icona, colore, descrizione: this.zelConfig.storeEsiti.find(({ id }) => id === esito)?.descrizione }
  }

  /** How many carried it out, and how long it took them. */
  get svolta() {
    const { operatori, tempo } = this.recordEvent
    const da = operatori ? `${traduci('VZ_AT_DA')} ${operatori} ${traduci('VZ_OPERATORI')}` : ''
    const durata = tempo ? `${traduci('CON_TEMPO_DI')} ${tempo} ${traduci('MINUTI')}` : ''
    const come = [da, durata].filter(Boolean).join(', ')
    return come && `${traduci('SVOLTA')} ${come}`
  }

  get proprieta() {
    const codici = leggiScelte(this.recordEvent.codProprieta)
    return inRighe(this.activityAna.attivitaProprieta)
      .filter(({ codProprieta }) => codici.includes(String(codProprieta)))
      .map(({ descrizione }) => descrizione)
  }

  get compilatore() {
    return `Compilatore: ${compilatoreDi(this.recordEvent)}`
  }
  get compilata() {
    return FormattaData(this.recordEvent.dataCompilazione, 'd-m-Y H:i')
  }

  protected async mostraEsitiQual(codici: string[]) {
    const catalogo = await leggiEsitiQualitativi(this.recordEvent.idAttivita)
    this.esitiQualitativi = catalogo.filter(({ codice }) => codici.includes(String(codice))).map(({ valore }) => valore)
  }

  /** Somebody of another figure may have stepped in: the server names them too. */
  private async caricaOperatori(codici: string[]) {
    const operatori = await leggiOperatori(this.activityAna.figProf, { listaId: this.recordEvent.inCaricoA! })
    this.operatori = codici.map(
      (id) => operatori.find(({ codice }) => codice === Number(id))?.valore ?? 'Operatore non più in elenco',
    )
  }

  // ---- The diary note ----

  /** Also asked for by the diary's page, once a note may have been written there. */
  leggiDiario() {
    void this.aParte('diario della rilevazione', async () => {
      this.diario = undefined
      const diario = await leggiDiarioRilevazione(this.recordEvent.id, this.activityAna.idProfilo)
      this.diario = diario ?? null
    })
  }

  scriviDiario() {
    return this.esegui(async () => {
      const { idRicovero } = this.recordEvent
      const [diari, anagraficaExtra] = await Promise.all([leggiDiariScrivibili(), leggiOspite({ idRicovero })])
      if (!diari.length) return void msgShowError('', 'NESSUN_PERMESSO')
      this.sceltaDiario = {
        titolo: 'DIARIO',
        tipo: 2,
        storeDiariSolaScrittura: diari,
        anagraficaExtra,
        controllerMenu: this,
        fromSchede: this.tornaAllaScheda,
      }
    })
  }
  /** From a diary written here the way out leads back to the professional card that all this was opened from. */
  protected get tornaAllaScheda() {
    return this.zelConfig.fromSchede
  }

  // ---- What can be done with it ----

  override get pulsanti(): PulsanteFloating[] {
    return [
      {
        id: 'BtnDiario',
        icona: 'diario',
        etichetta: 'Scrivi nel diario',
        parola: 'Diario',
        visibile: this.diario === null,
        comando: () => void this.scriviDiario(),
      },
      {
        id: 'BtnAnnulla',
        icona: 'cestino',
        etichetta: 'Annulla rilevazione',
        parola: 'Annulla',
        lontano: true,
        visibile: this.scrivibile,
        comando: () => void this.annulla(),
      },
    ]
  }

  annulla() {
    return this.esegui(async () => {
      const fatto = await eliminaRecord(
        `${WS}/attivita/rilevazione/delete`,
        { id: this.recordEvent.id },
        { ospite: this.recordEvent, detto: accosta(', ', this.activityAna.descrizione, this.quando) },
        { testo: 'MSG_ANNULLARE_RILEVAZ', fatto: 'RILEVAZIONE_ANNULLATA_OK' },
      )
      // Without an answer it may be gone: whoever opened it reads its list again.
      if (fatto !== 'rinunciato') this.pagina.risultato = 'incerta'
      if (fatto === 'riuscito') this.pagina.chiudi('incerta')
    })
  }
}
