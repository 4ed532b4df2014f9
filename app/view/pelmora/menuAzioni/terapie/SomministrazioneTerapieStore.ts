import { computed, reactive } from 'vue'
import { leggiData } from '@/data/date'
import { leggi, type Parametri } from '@/data/http'
import { adesso } from '@/std/oggi'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import {
  cambiata,
  chiaveDose,
  chiaveInsieme,
  completa,
  conEsito,
  daAnnullare,
  daInviare,
  delicata,
  esitoDi,
  novita,
  nuovaAlBisogno,
  nuovaDose,
  orario,
  perOra,
  somministrata,
  SPARITA,
  type Dose,
  type DoseLetta,
  type Esito,
  type Ultima,
} from './Dose'
import { SERVIZI } from './servizi'

/**
 * The doses that are due to a resident, with what the nurse has said of them since they were read. Whenever they are read again,
 * what she has said stays on those that are as she has seen them; the others tell what has changed, and wait for her word.
 */
export class SomministrazioneTerapieStore {
  readonly fonte: FonteElenco<Dose>
  /** Doses of therapies as needed that were added since, in their order. */
  aggiunte: Dose[] = []
  declare readonly daInviare: readonly Dose[]

  constructor(
    di: () => Parametri,
    /** The moment of the period that has the time of a date. */
    private readonly momento: (data: Date) => Date,
  ) {
    const io = reactive(this) as this
    this.fonte = new FonteElenco((parametri) => io.leggi(parametri), di, { chiave: chiaveDose })
    // The whole page asks for it at every tap: it is computed once for all.
    return Object.assign(io, { daInviare: computed(() => io.righe.filter(daInviare)) })
  }

  get righe(): readonly Dose[] {
    return this.aggiunte.length ? [...this.fonte.righe, ...this.aggiunte] : this.fonte.righe
  }
  /** Those that the filter leaves, and whatever was said of another one or has changed of it. */
  get inVista() {
    return this.righe.filter((dose) => !dose.fuoriFiltro || dose.novita || cambiata(dose))
  }

  /** All that is due, whatever the filter by route: a pack, and whether the resident is done, are about all of it. */
  private async leggi({ idFiltroVDS, ...parametri }: Parametri): Promise<Dose[]> {
    const riletta = this.fonte.stato === 'pronta' || this.fonte.superate
    const cerca = async (quali: Parametri) => {
      const lette = (await leggi<DoseLetta[] | null>(`${SERVIZI}/somm/src`, quali)) ?? []
      // Without a time it is due from the beginning.
      const quando = ({ data }: DoseLetta) => this.momento(leggiData(data) ?? (parametri.dataInizio as Date))
      return lette.map(completa).map((letta) => nuovaDose(letta, quando(letta)))
    }
    const [dosi, filtrate] = await Promise.all([
      cerca(parametri),
      idFiltroVDS ? cerca({ ...parametri, idFiltroVDS }) : null,
      this.rivediAggiunte(parametri),
    ])
    const restano = filtrate && new Set(filtrate.map(chiaveDose))
    for (const dose of dosi) dose.fuoriFiltro = restano?.has(chiaveDose(dose)) === false
    if (riletta) dosi.push(...this.riporta(dosi))
    return dosi.sort(perOra)
  }

  /**
   * Takes over what was said of doses to those that were read anew, unless one has changed, or one that is given with it. Answers
   * those that are no longer among them.
   */
  private riporta(nuove: readonly Dose[]): Dose[] {
    const viste = new Map(this.righe.map((dose) => [chiaveDose(dose), dose]))
    for (const dose of nuove) dose.novita = novita(viste.get(chiaveDose(dose)), dose)
    const restano = new Set(nuove.map(chiaveDose))
    const sparite = this.fonte.righe
      .filter((dose) => !restano.has(chiaveDose(dose)))
      .map((dose) => (dose.novita === SPARITA ? dose : { ...dose, ...dose.salvato, novita: SPARITA, detta: false }))

    const cambiate = new Set([...nuove, ...sparite].filter(({ novita, detta }) => novita && !detta).map(chiaveInsieme))
    for (const dose of nuove) {
      const vista = viste.get(chiaveDose(dose))
      if (!vista) continue
      if (!dose.novita) Object.assign(dose, { novita: vista.novita, detta: vista.detta })
      if (!cambiata(vista) || cambiate.has(chiaveInsieme(dose))) continue
      Object.assign(dose, esitoDi(vista))
      if (cambiata(dose)) dose.incerta = vista.incerta
    }
    return sparite
  }

  /**
   * Doses that were added are not listed before they are saved: their therapies tell whether they are still prescribed so, and
   * what was last given of them whether one has arrived that was sent without an answer, or somebody else has given one since.
   */
  private async rivediAggiunte({ idRicovero, dataInizio, dataFine }: Parametri) {
    const daSalvare = this.aggiunte.filter(({ salvato }) => !salvato)
    if (!daSalvare.length) return
    const [terapie, ...date] = await Promise.all([
      leggi<DoseLetta[] | null>(`${SERVIZI}/somm/getAB`, { idRicovero, dataInizio, dataFine }),
      ...daSalvare.map(({ idTerapia }) => leggi<Ultima[] | null>(`${SERVIZI}/somm/getLastAB`, { idRicovero, idTerapia })),
    ])
    for (const [i, dose] of daSalvare.entries()) {
      const { idTerapia, data, aggiunta, incerta } = dose
      const ultime = date[i] ?? []
      if (incerta && ultime.some(({ oraTerapia }) => leggiData(oraTerapia)?.getTime() === data.getTime())) {
        dose.salvato = incerta
        continue
      }
      const altra = ultime.find(({ dataSomm }) => leggiData(dataSomm)! > aggiunta!)
      const terapia = terapie?.find((letta) => letta.idTerapia === idTerapia)
      const ora = terapia && { ...nuovaAlBisogno(terapia, data), ...esitoDi(dose) }
      const cambio =
        (altra && `Data anche alle ${orario({ data: altra.oraTerapia })}`) ||
        (ora ? novita(dose, ora) : dose.novita !== SPARITA && SPARITA)
      if (cambio) Object.assign(dose, ora, { esito: null, novita: cambio, detta: false, aggiunta: adesso() })
    }
  }

  aggiornaStore = () => this.fonte.aggiornaStore()
  /** Reads the doses again; they can be worked with meanwhile. False when that has failed. */
  async rileggi() {
    const lette = await this.fonte.rileggi({ daSe: true })
    // One that was added may lie outside the period that is read: it stays in sight.
    const elencate = new Set(this.fonte.righe.map(chiaveDose))
    this.aggiunte = this.aggiunte.filter((dose) => !elencate.has(chiaveDose(dose)))
    return lette
  }

  /** The doses that have changed without her having been told: from here on she is. */
  daDire() {
    const nuove = this.righe.filter((dose) => dose.novita && !dose.detta)
    for (const dose of nuove) dose.detta = true
    return nuove
  }

  svuota() {
    this.fonte.svuota()
    this.aggiunte = []
  }

  /** The doses that are given with another one. */
  private associate(dose: Dose) {
    if (dose.isTerapiaMadre !== 'T') return []
    return this.righe.filter((altra) => altra.idTerapiaMadre === dose.idTerapia && orario(altra) === orario(dose))
  }
  /** What needs a look among that which is given with a dose, by its name; or an empty text. */
  insieme(dose: Dose) {
    const delicate = this.associate(dose).filter(delicata)
    return delicate.map((altra) => `${altra.desFarmaco} (${delicata(altra)})`).join(', ')
  }
  /** Why a dose is given by itself, or an empty text. */
  delicata = (dose: Dose) => delicata(dose) || this.insieme(dose)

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

  /** Marks all doses that were to be saved as saved: what has changed of them was seen. */
  salvate() {
    this.fonte.righe = this.fonte.righe.filter(({ novita }) => novita !== SPARITA)
    this.aggiunte = this.aggiunte.filter(conEsito)
    for (const dose of this.righe) {
      // The server has nothing of what was taken back: what is given next is as prescribed.
      if (daAnnullare(dose)) Object.assign(dose, { idSomm: null, qtaSomm: null, noteSomm: null })
      Object.assign(dose, { salvato: esitoDi(dose), novita: '' })
    }
  }

  /** Those that are still prescribed. */
  get previste() {
    return this.righe.filter(({ novita }) => novita !== SPARITA)
  }
  /** How many of the doses were given: 2 all of them, 1 some. */
  get stato() {
    const date = this.previste.filter(somministrata).length
    return date && (date === this.previste.length ? 2 : 1)
  }
}
