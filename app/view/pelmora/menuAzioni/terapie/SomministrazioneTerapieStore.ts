import { computed, reactive } from 'vue'
import { leggiData } from '@/data/date'
import { leggi, ZelRootServer, type Parametri } from '@/data/http'
import { idOperatore } from '@/std/operatore'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import {
  cambiata,
  chiaveDose,
  conEsito,
  daAnnullare,
  daInviare,
  daSostituire,
  esitoDi,
  orario,
  perOra,
  somministrata,
  stessiDettagli,
  type Dose,
  type DoseLetta,
  type Esito,
} from './Dose'

const mia = ({ idCompilatore }: Dose) => idCompilatore === idOperatore()
/** What the server has of a dose is what was said of it here, by the same person. Of one that was taken back it has no details. */
const comeDetta = (dose: Dose, detta: Dose) =>
  (dose.esito ?? null) === (detta.esito ?? null) &&
  (!conEsito(detta) || stessiDettagli(dose, detta)) &&
  (!dose.idCompilatore || mia(dose))

/**
 * The doses that are due to a resident, with what the nurse has said of them since they were read. Whenever they are read again,
 * as after a confirm without an answer, what is not yet saved stays on those that the server knows no better: nothing is lost,
 * and nothing that has arrived is sent twice.
 */
export class SomministrazioneTerapieStore {
  readonly fonte: FonteElenco<Dose>
  /** Doses of therapies as needed that were added since, in their order. */
  aggiunte: Dose[] = []
  /** Somebody else has recorded a dose that was still to be saved here: their outcome holds. */
  altrui = false
  declare readonly daInviare: readonly Dose[]

  constructor(di: () => Parametri) {
    this.fonte = new FonteElenco((parametri) => this.leggi(parametri), di)
    const io = reactive(this) as this
    // The whole page asks for it at every tap: it is computed once for all.
    return Object.assign(io, { daInviare: computed(() => io.righe.filter(daInviare)) })
  }

  get righe(): readonly Dose[] {
    return this.aggiunte.length ? [...this.fonte.righe, ...this.aggiunte] : this.fonte.righe
  }
  /** Those that the filter leaves, and whatever was said of another one. */
  get inVista() {
    return this.righe.filter((dose) => !dose.fuoriFiltro || cambiata(dose))
  }
  /** What is in sight may no longer be what the server knows. */
  get superata() {
    return this.fonte.superate
  }

  /** All that is due, whatever the filter by route: a pack, and whether the resident is done, are about all of it. */
  private async leggi({ idFiltroVDS, ...parametri }: Parametri): Promise<Dose[]> {
    const cerca = async (quali: Parametri) => {
      const lette = (await leggi<DoseLetta[] | null>(`${ZelRootServer}/zel/qim/vz/ws/somm/src`, quali)) ?? []
      // Without a time it is due from the beginning.
      return lette.map((dose) => (leggiData(dose.data) ? dose : { ...dose, data: parametri.dataInizio as Date }))
    }
    const [tutte, filtrate] = await Promise.all([cerca(parametri), idFiltroVDS ? cerca({ ...parametri, idFiltroVDS }) : null])
    const restano = filtrate && new Set(filtrate.map(chiaveDose))
    const nuove = tutte.map((dose): Dose => ({
      ...dose,
      salvato: esitoDi(dose),
      fuoriFiltro: restano?.has(chiaveDose(dose)) === false,
    }))
    return this.riporta(nuove).sort(perOra)
  }

  /** Takes what is not yet saved over to doses that were read anew. */
  private riporta(nuove: Dose[]): Dose[] {
    const perChiave = new Map(nuove.map((dose) => [chiaveDose(dose), dose]))
    const sparita = (vecchia: Dose) => !perChiave.has(chiaveDose(vecchia))
    this.altrui = false
    for (const vecchia of this.righe) {
      const dose = perChiave.get(chiaveDose(vecchia))
      if (!dose) continue
      const uguale = vecchia.idSomm === dose.idSomm && (vecchia.salvato?.esito ?? null) === (dose.esito ?? null)
      // What the same person has sent before, and corrected since, or has just taken back for that.
      const corretta = daInviare(vecchia) && !comeDetta(dose, vecchia) && (mia(dose) || (daSostituire(vecchia) && !dose.idSomm))
      if ((uguale && cambiata(vecchia)) || corretta) Object.assign(dose, esitoDi(vecchia))
      else if (daInviare(vecchia) && !comeDetta(dose, vecchia)) this.altrui = true
    }
    // What was said of a dose that is not listed any more is not saved either.
    const sparite = this.fonte.righe.filter((vecchia) => sparita(vecchia) && conEsito(vecchia) && daInviare(vecchia))
    // A dose that was added may lie outside the period that is read: it stays in sight.
    this.aggiunte = this.aggiunte.filter(sparita)
    return [...nuove, ...sparite]
  }

  aggiornaStore = () => this.fonte.aggiornaStore()

  svuota() {
    this.fonte.svuota()
    this.aggiunte = []
    this.altrui = false
  }

  /** The doses that are given with another one. */
  private associate(dose: Dose) {
    if (dose.isTerapiaMadre !== 'T') return []
    return this.righe.filter((altra) => altra.idTerapiaMadre === dose.idTerapia && orario(altra) === orario(dose))
  }

  /** Says something of a dose: those associated with it share its outcome. */
  segna(dose: Dose, detto: Partial<Esito>) {
    Object.assign(dose, detto)
    const { esito, desEsito } = dose
    for (const altra of this.associate(dose)) Object.assign(altra, { esito, desEsito })
  }

  /** Undoes what was said of a dose, or of all. */
  ripristina(dose?: Dose) {
    this.aggiunte = this.aggiunte.filter((aggiunta) => aggiunta.salvato || (dose && aggiunta !== dose))
    for (const riga of dose ? [dose, ...this.associate(dose)] : this.righe) Object.assign(riga, riga.salvato)
  }

  /** Marks all doses that were to be saved as saved. */
  salvate() {
    for (const dose of this.righe) {
      // The server has nothing of what was taken back.
      if (daAnnullare(dose)) dose.idSomm = null
      dose.salvato = esitoDi(dose)
    }
  }

  /** How many of the doses were given: 2 all of them, 1 some. */
  get stato() {
    const date = this.righe.filter(somministrata).length
    return date && (date === this.righe.length ? 2 : 1)
  }
}
