import { markRaw } from 'vue'
import { leggi, Rifiuto, SenzaRisposta, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { dmyIsEqual, dmyIsGreater } from '@/std/date'
import { Messaggio } from '@/std/messaggi'
import { adesso, oggi } from '@/std/oggi'
import { getBoolValue } from '@/std/valori'
import { SceltaLuogo } from '@/view/store/Sedi'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'

/** A resident as the list shows one. */
export interface RigaOspite {
  codOspite: number
  idRicovero: number
  nominativo: string
  dataNascitaFormatted?: string
  numStanza?: string | null
  numLetto?: string | null
  /** End of the stay. */
  al?: string | null
  chiusuraSanitaria?: string | null
  /** Therapies given to the resident: 2 all of them, 1 some. */
  somministrato?: number | string | null
}

/** What a screen says of the list that it brings along. */
export interface BagLista {
  /** The list serves the administration of therapies, which starts the first load itself. */
  terapie?: boolean
  myUrl?: string
  myParams?: Parametri
  /** Told of a resident before the choice is made. */
  select?: (riga: RigaOspite) => void
}

const PAGINA = 50
/** A finger already on its way to one of the former rows must not land on a new one. */
const PAUSA_ARRIVO = 300

/** Where the last list stood, once a screen has asked to keep it: later lists begin there. */
const luogoTenuto = { tieni: false, sede: null as number | null, reparto: null as number | null }
export const tieniLuogo = () => void (luogoTenuto.tieni = true)

const pieni = <T extends object>(valori: T) =>
  Object.fromEntries(Object.entries(valori).filter(([, valore]) => (valore ?? '') !== '')) as Partial<T>

/** Today is asked for up to this very moment. */
const momento = (giorno: Date | null) => (giorno && dmyIsEqual(giorno) ? adesso() : giorno)

/** The residents to choose from, a page at a time. */
export class ListaUtentiController extends ZELViewController<BagLista> {
  readonly chiave = Symbol()
  nome = ''
  dal: Date | null = oggi()
  al: Date | null = oggi()
  readonly luogo = new SceltaLuogo()

  righe: readonly RigaOspite[] = markRaw([])
  /** "arriva": new rows show, and don't take a tap yet. */
  stato: 'carica' | 'arriva' | 'pronta' | 'errore' = 'carica'
  /** No page follows. */
  private finita = false
  private richiesta = 0
  private parametri: Parametri = {}
  private attesa?: ReturnType<typeof setTimeout>

  override init() {
    if (luogoTenuto.sede) void this.luogo.scegliSede(luogoTenuto.sede, luogoTenuto.reparto)
    void this.luogo.caricaSedi()
    if (!this.zelConfig.terapie) void this.aggiornaStore()
  }

  override destroy() {
    clearTimeout(this.attesa)
    this.richiesta++
  }

  /** Something besides the name keeps residents off the list. */
  get filtrata() {
    const { luogo, dal, al } = this
    return Boolean(luogo.reparto || (luogo.sede && !luogo.sedeUnica) || [dal, al].some((d) => !d || !dmyIsEqual(d, oggi())))
  }

  private leggiFiltri() {
    const { idProfiloQim, filtroServiziQim, filtroMedico, filtroMedicoAttivo } = ZEL.parametriGenerali
    const { terapie, myParams } = this.zelConfig
    const { sede, reparto, sedeUnica } = this.luogo
    const medico = Boolean(filtroMedico && filtroMedicoAttivo)
    return pieni({
      idProfilo: idProfiloQim,
      nome: this.nome,
      dal: momento(this.dal),
      al: momento(this.al),
      maxResults: PAGINA,
      filtroMedico: terapie ? medico : getBoolValue(medico),
      filtroServiziQim,
      ...((sedeUnica ? reparto : sede) ? { idSede: sede, idReparto: reparto } : {}),
      ...myParams,
    })
  }

  /** Loads the list afresh; what is still on its way for former filters counts no more. */
  async aggiornaStore() {
    clearTimeout(this.attesa)
    this.righe = markRaw([])
    this.parametri = this.leggiFiltri()
    if (luogoTenuto.tieni) Object.assign(luogoTenuto, { sede: this.luogo.sede, reparto: this.luogo.reparto })
    await this.caricaPagina()
  }

  async zelScrollList() {
    if (this.stato === 'pronta' && !this.finita) await this.caricaPagina()
  }

  async caricaPagina() {
    const mia = ++this.richiesta
    const prima = !this.righe.length
    this.stato = 'carica'
    try {
      const indirizzo = this.zelConfig.myUrl ?? `${ZelRootServer}/zel/qim/vz/ws/anagrafica/list`
      const nuove = (await leggi<RigaOspite[] | null>(indirizzo, { ...this.parametri, firstResult: this.righe.length })) ?? []
      if (mia !== this.richiesta) return
      this.righe = markRaw([...this.righe, ...nuove])
      this.finita = nuove.length < PAGINA
      this.stato = prima ? 'arriva' : 'pronta'
      if (prima) setTimeout(() => mia === this.richiesta && (this.stato = 'pronta'), PAUSA_ARRIVO)
    } catch (errore) {
      if (mia === this.richiesta) this.stato = 'errore'
      if (!(errore instanceof Rifiuto || errore instanceof SenzaRisposta)) throw errore
    }
  }

  /** The row of a stay, also when its page is not loaded yet. */
  async trova(idRicovero: number): Promise<RigaOspite | undefined> {
    for (;;) {
      const riga = this.righe.find((r) => r.idRicovero === idRicovero)
      const letta = this.finita && ['arriva', 'pronta'].includes(this.stato)
      if (riga || letta) return riga
      await this.caricaPagina()
      if (this.stato === 'errore') throw new SenzaRisposta('The list of residents could not be read')
    }
  }

  /** Takes over what has become known of a resident. */
  aggiornaRiga(idRicovero: number, dati: Partial<RigaOspite>) {
    this.righe = markRaw(this.righe.map((riga) => (riga.idRicovero === idRicovero ? { ...riga, ...pieni(dati) } : riga)))
  }

  /** Requests wait for a pause in the typing. */
  changeRicercaUtente(nome: string) {
    this.nome = nome
    clearTimeout(this.attesa)
    this.attesa = setTimeout(() => void this.aggiornaStore(), 300)
  }

  /** The range keeps its order: the other end follows the one that was moved past it. */
  changeData(estremo: 'dal' | 'al', giorno: Date | null) {
    this[estremo] = giorno
    if (this.dal && this.al && dmyIsGreater(this.dal, this.al)) {
      this.dal = this.al = giorno
      if (estremo === 'al') void Messaggio('ATTENZIONE', 'VZ_DATA_AL_PRECEDENTE_DAL_SET_DATADAL')
      else if (!this.zelConfig.terapie) void Messaggio('ATTENZIONE', 'VZ_DATA_DAL_SUCCESSIVA_AL_SET_DATAAL')
    }
    if (giorno) void this.aggiornaStore()
  }

  changeCboxSede(sede: number | null) {
    void this.luogo.scegliSede(sede)
    void this.aggiornaStore()
  }

  changeCboxReparto(reparto: number | null) {
    this.luogo.reparto = reparto
    void this.aggiornaStore()
  }
}
