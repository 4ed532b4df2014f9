import { shallowReactive } from 'vue'
import { leggi, Rifiuto, SenzaRisposta, ZelRootServer } from '@/data/http'
import { letterale } from '@/std/markup'
import { mostraErrore, msgShowError } from '@/std/messaggi'
import type { EsitoAttivita, TipoEsito } from '@/view/zel-utils/attivita/Attivita'
import type { Rilevazione } from '@/view/zel-utils/attivita/Rilevazione'
import type { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { chiaveRilevazione, conEsito } from './righe'

interface Mandata {
  chiave: string
  /** What the user knows it by. */
  nome: string
  esito: TipoEsito
  corpo: object
  /** No answer came: only the list can tell. */
  incerta?: boolean
}

/**
 * The outcomes that rows are given by a swipe. Each shows at once; they are sent one after the other while the user goes on to the
 * next resident, and when none is left the list is read again. One that was not recorded leaves its row due, and says so.
 */
export class EsitiRapidi {
  private mandate: readonly Mandata[] = []

  constructor(private readonly fonte: FonteElenco<Rilevazione>) {
    return shallowReactive(this)
  }

  /** Something is on its way to the server. */
  get inCorso() {
    return this.mandate.length > 0
  }

  /** What a row was just given. */
  di(riga: Rilevazione): TipoEsito | undefined {
    if (!this.inCorso) return undefined
    const chiave = chiaveRilevazione(riga)
    return this.mandate.find((mandata) => mandata.chiave === chiave)?.esito
  }

  async registra(riga: Rilevazione, nome: string, esito: EsitoAttivita) {
    if (this.di(riga)) return
    const prima = this.inCorso
    this.mandate = [...this.mandate, { chiave: chiaveRilevazione(riga), nome, esito: esito.esito, corpo: conEsito(riga, esito) }]
    if (!prima) await this.mandaTutte()
  }

  private async mandaTutte() {
    const inviate = new Set<Mandata>()
    const prossima = () => this.mandate.find((mandata) => !inviate.has(mandata))
    while (prossima()) {
      for (let mandata; (mandata = prossima());) {
        inviate.add(mandata)
        await this.manda(mandata)
      }
      const letta = await this.fonte.rileggi()
      this.accerta(letta)
    }
    this.mandate = []
  }

  private async manda(mandata: Mandata) {
    try {
      await leggi(`${ZelRootServer}/zel/qim/vz/ws/attivita/rilevazione/new`, undefined, { corpo: mandata.corpo })
    } catch (errore) {
      if (errore instanceof SenzaRisposta) {
        mandata.incerta = true
        return
      }
      this.togli(mandata)
      if (errore instanceof Rifiuto && errore.messaggi.length) msgShowError(letterale(mandata.nome), errore.messaggi)
      else mostraErrore(errore)
    }
  }

  private togli(mandata: Mandata) {
    this.mandate = this.mandate.filter((altra) => altra !== mandata)
  }

  /** What no answer came for was recorded all the same, or not: the list knows, if it could be read. */
  private accerta(letta: boolean) {
    const incerte = this.mandate.filter(({ incerta }) => incerta)
    if (!incerte.length) return
    const recorded = new Set(this.fonte.righe.filter(({ effettuata }) => effettuata).map(chiaveRilevazione))
    const mancate = incerte.filter(({ chiave }) => !letta || !recorded.has(chiave))
    for (const mandata of incerte) this.togli(mandata)
    if (!mancate.length) return
    const nomi = mancate.map(({ nome }) => letterale(nome)).join(', ')
    msgShowError('', `${letta ? NON_REGISTRATI : INCERTI} ${nomi}`)
  }
}

const NON_REGISTRATI = 'Il server non ha risposto e questi esiti non sono stati registrati, vanno indicati di nuovo:'
const INCERTI = 'Il server non ha risposto: controllare nella lista, quando è di nuovo aggiornata, se questi esiti ci sono:'
