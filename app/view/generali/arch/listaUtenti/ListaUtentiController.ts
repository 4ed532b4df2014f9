import { leggi, SenzaRisposta, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { dmyIsEqual, dmyIsGreater } from '@/std/date'
import { Messaggio } from '@/std/messaggi'
import { adesso, oggi } from '@/std/oggi'
import { getBoolValue } from '@/std/valori'
import { SceltaLuogo } from '@/view/store/Sedi'
import { ZELViewController } from '@/view/zel-utils/componenti/all/ZELViewController'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'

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

  readonly elenco = new FonteElenco<RigaOspite>(
    (parametri) => leggi(this.zelConfig.myUrl ?? `${ZelRootServer}/zel/qim/vz/ws/anagrafica/list`, parametri),
    () => this.leggiFiltri(),
    { pagina: 50 },
  )
  private attesa?: ReturnType<typeof setTimeout>

  override init() {
    if (luogoTenuto.sede) void this.luogo.scegliSede(luogoTenuto.sede, luogoTenuto.reparto)
    void this.luogo.caricaSedi()
    if (!this.zelConfig.terapie) void this.aggiornaStore()
  }

  override destroy() {
    clearTimeout(this.attesa)
    this.elenco.svuota()
  }

  get righe() {
    return this.elenco.righe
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
      filtroMedico: terapie ? medico : getBoolValue(medico),
      filtroServiziQim,
      ...((sedeUnica ? reparto : sede) ? { idSede: sede, idReparto: reparto } : {}),
      ...myParams,
    })
  }

  /** Loads the list afresh. */
  async aggiornaStore() {
    clearTimeout(this.attesa)
    if (luogoTenuto.tieni) Object.assign(luogoTenuto, { sede: this.luogo.sede, reparto: this.luogo.reparto })
    await this.elenco.aggiornaStore()
  }

  /** The row of a stay, also when its page is not loaded yet. */
  async trova(idRicovero: number): Promise<RigaOspite | undefined> {
    const { elenco } = this
    for (;;) {
      const riga = elenco.superate ? undefined : elenco.righe.find((r) => r.idRicovero === idRicovero)
      if (riga || (elenco.finita && elenco.stato === 'pronta')) return riga
      await elenco.caricaPagina()
      if (elenco.stato === 'errore') throw new SenzaRisposta('The list of residents could not be read')
    }
  }

  /** Takes over what has become known of a resident. */
  aggiornaRiga(idRicovero: number, dati: Partial<RigaOspite>) {
    for (const riga of this.righe) if (riga.idRicovero === idRicovero) Object.assign(riga, pieni(dati))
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
