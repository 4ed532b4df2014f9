import { reactive, watch } from 'vue'
import { leggi, SenzaRisposta, ZelRootServer } from '@/data/http'
import { letterale } from '@/std/markup'
import { mostraErrore, msgShowError } from '@/std/messaggi'
import { soloUltimo } from '@/std/ordine'
import type { EsitoAttivita, TipoEsito } from '@/view/zel-utils/attivita/Attivita'
import { accertaRegistrata, type Rilevazione } from '@/view/zel-utils/attivita/Rilevazione'
import type { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { chiaveRilevazione, conEsito } from './righe'

/** Milliseconds. */
const DISEGNO = 50
/** For how many milliseconds a tap waits for what is on its way: in a dead spot nobody is kept any longer. */
const PAZIENZA = 2000

interface Mandata {
  chiave: string
  riga: Rilevazione
  esito: EsitoAttivita
  /** What the user knows it by. */
  nome: string
  corpo: object
}

/**
 * The outcomes that rows are given by a swipe. Each shows at once, as one that the server doesn't have yet; they are sent one
 * after the other while the user goes on to the next resident, and when none is left the list is read again. One that was not
 * recorded leaves its row due, and says so.
 */
export class EsitiRapidi {
  /** What rows were given, by their key, until the list tells it: of hundreds of rows only the one that changes is drawn anew. */
  private readonly dati = reactive(new Map<string, TipoEsito>())
  /** Of these, the ones that the server has. */
  private readonly salvate = reactive(new Set<string>())
  private readonly coda: Mandata[] = []
  /** What was sent, and may have arrived: the list has yet to tell. */
  private readonly mandate = new Set<Mandata>()
  /** The queue is being sent: what joins it meanwhile goes with it. */
  private inInvio = false
  private readonly ultima = soloUltimo()

  constructor(private readonly fonte: FonteElenco<Rilevazione>) {}

  /** The list doesn't tell all of it yet. */
  get inCorso() {
    return this.dati.size > 0
  }
  /** How many the server doesn't have yet, as far as is known. */
  get daInviare() {
    return this.dati.size - this.salvate.size
  }
  di = (riga: Rilevazione) => this.dati.get(chiaveRilevazione(riga))
  inAttesa = (riga: Rilevazione) => Boolean(this.di(riga)) && !this.salvate.has(chiaveRilevazione(riga))

  async registra(riga: Rilevazione, nome: string, esito: EsitoAttivita) {
    const chiave = chiaveRilevazione(riga)
    if (this.dati.has(chiave)) return
    this.dati.set(chiave, esito.esito)
    this.coda.push({ chiave, riga, esito, nome, corpo: conEsito(riga, esito) })
    if (!this.inInvio) await this.mandaTutte()
  }

  /** The server has all that was given. */
  arrivate = () => traPoco(() => !this.daInviare)
  /** The list tells what became of what a row was given, here or on a page of its own. */
  raccontata = (riga: Rilevazione) => traPoco(() => !this.di(riga) && Boolean(riga.id || !riga.effettuata))

  private async mandaTutte() {
    this.inInvio = true
    // The row shows the outcome before it is sent: on a slow phone even the beginning of a request takes time.
    await new Promise((disegnata) => setTimeout(disegnata, DISEGNO))
    for (let mandata; (mandata = this.coda.shift());) await this.manda(mandata)
    this.inInvio = false
    const mandate = [...this.mandate]
    await this.ultima(this.fonte.rileggi(), (letta) => this.racconta(mandate, letta))
  }

  /** The list tells what became of what had been sent when it was asked. */
  private racconta(mandate: readonly Mandata[], letta: boolean) {
    this.accerta(
      mandate.filter(({ chiave }) => !this.salvate.has(chiave)),
      letta,
    )
    for (const mandata of mandate) {
      const { chiave, riga, esito } = mandata
      // It could not be read again and doesn't know the outcome, so the row keeps it.
      if (this.salvate.delete(chiave) && !letta) riga.effettuata = esito.esito
      this.dati.delete(chiave)
      this.mandate.delete(mandata)
    }
  }

  private async manda(mandata: Mandata) {
    const { chiave, nome, corpo } = mandata
    try {
      accertaRegistrata(await leggi(`${ZelRootServer}/zel/qim/vz/ws/attivita/rilevazione/new`, undefined, { corpo }))
      this.salvate.add(chiave)
    } catch (errore) {
      if (!(errore instanceof SenzaRisposta)) {
        this.dati.delete(chiave)
        return mostraErrore(errore, letterale(nome))
      }
    }
    this.mandate.add(mandata)
  }

  /**
   * Recordings that got no answer may have been saved or not: the list tells, if it could be read and is still the same one. What a
   * colleague has recorded instead is not what the user gave.
   */
  private accerta(incerte: readonly Mandata[], letta: boolean) {
    const righe = new Map(letta ? this.fonte.righe.map((riga) => [chiaveRilevazione(riga), riga]) : [])
    const dillo = (perche: string, quali: readonly Mandata[]) => {
      if (quali.length) msgShowError('', `${perche} ${quali.map(({ nome }) => letterale(nome)).join(', ')}`)
    }
    const daFare = ({ chiave }: Mandata) => righe.has(chiave) && !righe.get(chiave)!.effettuata
    dillo(NON_REGISTRATI, incerte.filter(daFare))
    dillo(
      INCERTI,
      incerte.filter((mandata) => !daFare(mandata) && righe.get(mandata.chiave)?.esito !== mandata.esito.id),
    )
  }
}

/** True as soon as it is so, false when that takes too long. */
const traPoco = (vero: () => boolean) =>
  new Promise<boolean>((fatto) => {
    const smetti = watch(vero, (si) => si && fatto(true), { immediate: true })
    setTimeout(() => (smetti(), fatto(false)), PAZIENZA)
  })

const NON_REGISTRATI = 'Il server non ha risposto e questi esiti non sono stati registrati, vanno indicati di nuovo:'
const INCERTI = 'Il server non ha risposto: non è certo che questi esiti siano stati registrati, controllarli nella loro lista:'
