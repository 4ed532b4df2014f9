import { Rifiuto } from '@/data/http'
import { annullamento } from '@/std/annullamento'
import { bloccando } from '@/std/attesa'
import { qimGetBlocchi } from '@/std/blocchi'
import { FormattaData } from '@/std/date'
import { cambiato, clona, diversi } from '@/std/differenze'
import { Messaggio } from '@/std/messaggi'
import { adesso } from '@/std/oggi'
import { firma } from '@/std/operatore'
import { traduci } from '@/std/traduci'
import { confronta, unisciRecord } from '@/std/unione'
import { NUOVO } from '@/std/valori'
import { riscrivi, suoEQui } from '@/view/zel-utils/modulo/riscrivi'
import type { ControllerRegistrazione } from './ControllerRegistrazione'
import type { DataOra } from './DataOra'
import { bloccoDi, type Base, type Registrazione, type Trovata, type Versione } from './Versione'

const RESTA_DA_LEGGERE = 'Quanto scritto qui non si può più salvare: resta da leggere finché non si tocca «Ripristina».'
const SEGUE_ANNULLATA = 'Salvato, ma nel frattempo la registrazione a cui appartiene è stata annullata.'

const alMinuto = (data?: Date | null) => FormattaData(data, 'd/m/Y H:i')

/** Keys that let date and annulment be compared like fields. */
const DATA = '_data'
const ANNULLATA = '_annullata'

/**
 * Protects a registration that two people write at the same time. An example: both have opened it, and the colleague saves first.
 *
 *             note       peso
 *     base    'Dorme'    60      as both have opened it
 *     mia     'Dorme'    62      mine: the user has typed a weight
 *     sua     'Russa'    60      theirs: the colleague has saved a note
 *
 * When the user confirms, `rileggiInvariata` reloads the registration and finds `sua`. Nothing is saved yet: the form now shows
 * 'Russa' and 62, the note is marked, and a message shows the change. `sua` is the new `base`, so the next confirm finds no
 * change, and saves both values.
 *
 * - If nobody else has changed the registration, the first confirm saves it without a question.
 * - If both have changed the same field, the form keeps the user's value and shows the colleague's beside it. The next confirm
 *   saves what the user leaves there. Only lists are merged, with the additions and removals of both.
 * - If the colleague has annulled or validated the registration, the input can't be saved any more, only read.
 * - A save without response may have reached the server. If all its values are there, they are the new `base`: otherwise they
 *   would look like a colleague's.
 *
 * A new registration may be a copy, or begin with earlier values: then its source is reloaded, and what has changed there is shown
 * in the same way. If the source of a copy was annulled, the user is told once, and may then save all the same.
 */
export class ModificheAltrui<T extends { id: number | null }> {
  constructor(private readonly schermo: ControllerRegistrazione<T>) {}

  /**
   * Call this before a command changes the registration. False if others have changed it: the user has to check the form, and
   * repeat the command.
   */
  async rileggiInvariata(
    /**
     * What the command is about to change, such as `annullata`. If an earlier try without response has already changed it, that
     * isn't a change by others.
     */
    diventa?: Partial<Versione<T>>,
  ) {
    const sua = await this.leggiSua()
    return !sua || this.accogli(sua, diventa)
  }

  /** The current version of what the form was filled in from; null if there is nothing to compare. */
  private async leggiSua(): Promise<Base<T> | null> {
    const { base, stesura } = this.schermo
    const { testata, riga } = base?.copiata ?? base ?? {}
    if (testata && riga) {
      const trovata = await bloccando(() => this.rileggi({ testata, riga }))
      const sua = this.schermo.baseDa(trovata.testata, trovata.riga)
      // A copy takes only the values of its source: it has a date of its own, and no header until it is saved.
      return base?.copiata ? { record: { ...sua.record, id: NUOVO }, annullata: sua.annullata, copiata: sua } : sua
    }
    // A new registration that takes no defaults from earlier ones.
    if (stesura.riprende === undefined) return null
    const record = { ...this.schermo.recordVuoto(), id: NUOVO }
    await this.schermo.preimposta(record)
    return { record }
  }

  /** Reloads a registration, with its header if only that has the lock state. */
  private async rileggi({ testata, riga: prima }: Trovata): Promise<Trovata> {
    const { schermo } = this
    const [riga, nuova] = await Promise.all([
      schermo.leggi(testata),
      prima.tipoBlocco ? null : schermo.testata.cerca(schermo.ospite!, { idTestata: testata.id, al: adesso(), filtro: null }),
    ])
    const ora = nuova?.id === testata.id ? nuova : testata
    // Unless the date can be changed, only the header has it.
    const data = ((schermo.dataCorreggibile && riga.data) || ora.data) as string
    return { riga, testata: { ...ora, data, tipoBlocco: bloccoDi({ testata: ora, riga }) } }
  }

  /** Makes the reloaded version the new `base`. False if it has changes by others, which the user has to check first. */
  accogli(sua: Base<T>, diventa?: Partial<Versione<T>>) {
    const { schermo } = this
    const { record, stesura, spostata, attuale } = schermo
    const base = schermo.base!
    const chiusa = chiusura(base, sua)
    // Input that the server doesn't have yet.
    const daSalvare = schermo.dirty && (cambiato(sua.record, record) || (spostata && diversi(sua.data, attuale.data)))
    if (chiusa && daSalvare) throw new Rifiuto(`${traduci('IMPOSSIBILE_MODIFICA_DATI')}: ${chiusa}. ${RESTA_DA_LEGGERE}`)
    const novita = this.cosaCambia(base, { ...attuale, ...diventa }, sua)
    if (novita.cambiati.length) {
      // A date changed here is kept, like any other input.
      const dataOra = novita.dataCambiataDaAltri && !spostata ? null : stesura.dataOra
      return riscrivi(schermo, { ...novita, apri: () => this.apri(sua, dataOra) })
    }
    // A new registration takes nothing else from its source.
    if (!sua.testata) return true
    // Keep the same header object: its watchers would reload their data.
    schermo.base = { ...sua, testata: base.testata, record: clona(sua.record) }
    stesura.incerte.length = 0
    // The server may have given ids to what was sent before.
    Object.assign(record, unisciRecord(novita.base, record, sua.record))
    return true
  }

  /** What others have changed, with the texts that `riscrivi` shows. */
  private cosaCambia(base: Base<T>, mia: Versione<T>, sua: Base<T>) {
    const valori = ({ record, data, annullata }: Versione<T>) => ({
      ...this.schermo.contenuto(record),
      [DATA]: data,
      [ANNULLATA]: Boolean(annullata),
    })
    const { base: da, cambiati } = confronta<Versione<T>>({ base, mia, sua, incerte: this.schermo.stesura.incerte, valori })
    const qui = this.schermo.spostata ? mia.data : sua.data
    const dataCambiataDaAltri = cambiati.includes(DATA)
    const annullata = cambiati.includes(ANNULLATA)
    const chi = chiHaCambiato(base.riga, sua.riga)
    const ripresa = annullata
      ? 'Nel frattempo la registrazione copiata qui è stata annullata.'
      : 'Nel frattempo altri hanno aggiornato i dati ripresi in questa registrazione.'
    return {
      base: da.record,
      suo: sua.record,
      cambiati,
      dataCambiataDaAltri,
      chi,
      perche: sua.testata ? `Nel frattempo questa registrazione è stata cambiata da ${chi}.` : ripresa,
      altro: [
        ...(dataCambiataDaAltri ? [`Data e ora: ${suoEQui(alMinuto(sua.data), alMinuto(qui))}`] : []),
        ...(annullata ? [sua.annullata!] : []),
      ],
    }
  }

  /** Fills the form with the reloaded version. */
  private apri(sua: Base<T>, dataOra: DataOra | null) {
    const { schermo } = this
    if (sua.testata) {
      schermo.mostra(sua.testata, sua.riga!)
      schermo.stesura.dataOra = dataOra
    } else {
      Object.assign(schermo.record, clona(sua.record))
      schermo.base = sua
      schermo.iniziata()
    }
  }

  /** Runs in the background, after something was added to the registration: warns the user if it was annulled meanwhile. */
  async avvisaSeAnnullata() {
    const { testata, riga, annullata } = this.schermo.base ?? {}
    if (!testata || !riga || annullata) return
    const ora = await this.rileggi({ testata, riga }).catch(() => null)
    const annullataOra = ora && annullamento({ tipoBlocco: ora.testata.tipoBlocco })
    if (annullataOra) await Messaggio('ATTENZIONE', [`£${SEGUE_ANNULLATA}`, annullataOra].join('\n'))
  }
}

/** Who has changed the registration, or "altri": the server may still return its first author. */
function chiHaCambiato(prima?: Registrazione, ora?: Registrazione) {
  const nome = ora?.compilatoreNominativo
  const noti = [prima, firma()].map((chi) => chi?.compilatoreNominativo)
  return nome && !noti.includes(nome) ? nome : 'altri'
}

/** Why a registration has become read-only; empty if it hasn't. */
function chiusura<T>(prima: Base<T>, { testata, annullata }: Base<T>) {
  const { tipo, extra } = (testata && qimGetBlocchi(testata.tipoBlocco)) ?? {}
  if ((tipo !== 'DEL' && tipo !== 'LOCK') || tipo === qimGetBlocchi(prima.testata?.tipoBlocco)?.tipo) return ''
  return annullata || extra || 'Chiusa'
}
