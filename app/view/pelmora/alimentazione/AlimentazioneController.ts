import { leggiData } from '@/data/date'
import { leggi, Rifiuto, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { dmyIsEqual, FormattaData, giorniDopo, sommaDataOra } from '@/std/date'
import { Invio } from '@/std/Invio'
import { oggi } from '@/std/oggi'
import { chiedi } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { salvaRecord } from '@/std/salvataggio'
import { getServerTime } from '@/std/servizi'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import { quarti, type RigaPasto, type Settimana } from './pasti'

const PASTI = `${ZelRootServer}/zel/qim/vz/ws/parametri/alimentazione`

/** A row of what was annulled of a meal. */
export interface RigaStorico {
  id: number
  deletedData: string | null
  compilatoreNominativo: string
  tipoRecord: 'A' | 'I'
  quantita: number | null
}

/** From 0 for Monday. */
const dellaSettimana = (data: Date) => (data.getDay() + 6) % 7

/** How much of a meal was eaten and drunk, in parts of one. */
type Quantita = Record<RigaPasto['tipoRecord'], number>

const stessoPasto =
  ({ tipo, data }: RigaPasto) =>
  (altra: RigaPasto) =>
    altra.tipo === tipo && dmyIsEqual(leggiData(altra.data)!, leggiData(data)!)

/** A resident's meals, week by week; today's are recorded. */
export class AlimentazioneController extends ControllerVideata {
  /** Any day of the week on screen. */
  giorno = oggi()
  /** The days of the week that are open, from 0 for Monday: today's at first, and the same ones in each week. */
  readonly aperti = new Set([dellaSettimana(oggi())])
  /** The part of a meal that was tapped, to choose the quantities. */
  tappata: RigaPasto | null = null
  storico: FonteElenco<RigaStorico> | null = null
  /** Each meal is recorded by itself: what is uncertain of one says nothing about another. */
  private readonly invii = new Map<string, Invio<Quantita, readonly RigaPasto[]>>()

  /** A week and its meals come together or not at all: no meal stands under another week's dates. */
  settimane = new FonteElenco<Settimana>(
    (parametri) => this.leggiSettimana(parametri),
    () => ({ idRicovero: this.ospite?.idRicovero, data: this.giorno }),
  )

  private async leggiSettimana(parametri: Parametri) {
    const [testata, pasti] = await Promise.all([
      leggi<Omit<Settimana, 'pasti'>[] | null>(`${ZelRootServer}/zel/qim/vz/ws/testate/temporali/get`, {
        tipoTestata: 'AlimentazioneIdratazione',
        ...parametri,
        gap: '3',
      }),
      leggi<RigaPasto[] | null>(`${PASTI}/list`, parametri),
    ])
    if (!testata?.[0]) throw new Rifiuto()
    return [{ ...testata[0], pasti: pasti ?? [] }]
  }

  get settimana(): Settimana | null {
    return this.settimane.righe[0] ?? null
  }
  /** The days on screen, from Monday on; while their week is on its way as well. */
  get giorni(): Date[] {
    const { giorno } = this
    const lunedi = leggiData(this.settimana?.inizioRange) ?? giorniDopo(giorno, -dellaSettimana(giorno))
    return Array.from({ length: 7 }, (_, i) => giorniDopo(lunedi, i))
  }

  override init() {
    void super.init()
    return this.aggiornaStore()
  }
  override cambioOspite() {
    this.tappata = this.storico = null
    void this.aggiornaStore()
  }
  /** What lies ahead of the week on screen has changed, too. */
  override cambioGiorno(prima: Date) {
    const corrente = this.giorni.some((giorno) => dmyIsEqual(giorno, prima))
    void this.vai(corrente ? oggi() : this.giorno)
    if (!corrente) return undefined
    this.aperti.add(dellaSettimana(oggi()))
    return 'i pasti'
  }
  async aggiornaStore() {
    if (this.ospite) await this.settimane.aggiornaStore()
  }

  vai(giorno: Date) {
    this.giorno = giorno
    return this.aggiornaStore()
  }

  /** Records what was eaten and drunk of a meal, in parts of one. */
  conferma(riga: RigaPasto, alimentazione = 1, idratazione = 1) {
    return this.esegui(async () => {
      const quantita = { A: alimentazione, I: idratazione }
      if (!this.invioDi(riga).incerto && !(await this.comeMostrato(riga))) return void this.aggiornaStore()
      const { esito } = await this.invioDi(riga).salva(quantita, () => this.manda(riga, quantita))
      if (esito === 'riuscito') this.tappata = null
      // Without an answer it may have been recorded all the same.
      if (esito !== 'rifiutato') void this.aggiornaStore()
    })
  }

  /** A colleague may have recorded the meal since it was read: it is only replaced by who knows. */
  private async comeMostrato(riga: RigaPasto) {
    const stato = (righe: readonly RigaPasto[]) => righe.map(({ nomeIcona }) => nomeIcona).join()
    const adesso = await bloccando(() => this.righeDi(riga))
    if (stato(adesso) === stato(this.settimana?.pasti.filter(stessoPasto(riga)) ?? [])) return true
    const altri = adesso.find(({ convalidato }) => convalidato)
    return !altri || chiedi('ATTENZIONE', `${altri.compilatoreNominativo} ha già registrato questo pasto. Sostituire?`)
  }

  /** What the server has of a meal by now. */
  private async righeDi(riga: RigaPasto) {
    const parametri = { idRicovero: this.ospite!.idRicovero, data: leggiData(riga.data) }
    return ((await leggi<RigaPasto[] | null>(`${PASTI}/list`, parametri)) ?? []).filter(stessoPasto(riga))
  }

  private async manda({ id, tipo, data: pasto }: RigaPasto, quantita: Quantita) {
    const ora = await bloccando(getServerTime)
    const giorno = leggiData(pasto)!
    // A meal keeps its day, should that end while it is being entered.
    const data = dmyIsEqual(giorno, ora) ? ora : sommaDataOra(giorno, '23:59')
    const comuni = {
      codEnte: ZEL.parametriGenerali.codEnte,
      id,
      idRicovero: this.ospite!.idRicovero,
      tipo,
      compilatore: idOperatore(),
      data,
    }
    return salvaRecord(`${PASTI}/save`, [
      { ...comuni, tipoRecord: 'A', quantita: quantita.A },
      { ...comuni, tipoRecord: 'I', quantita: quantita.I },
    ])
  }

  private invioDi(riga: RigaPasto) {
    const pasto = `${this.ospite!.idRicovero} ${FormattaData(riga.data)} ${riga.tipo}`
    const invio =
      this.invii.get(pasto) ??
      new Invio<Quantita, readonly RigaPasto[]>({
        cerca: async () => {
          const sue = (await this.righeDi(riga)).filter(({ convalidato }) => convalidato)
          return sue.length ? [sue] : []
        },
        corrisponde: (sue, quantita) => sue.every(({ tipoRecord, nomeIcona }) => quarti(nomeIcona) === quantita[tipoRecord] * 4),
        annulla: () => leggi(`${PASTI}/delete`, this.diPasto(riga)),
        // A meal that is recorded again takes the place of what was recorded of it.
        correggi: (_, quantita) => this.manda(riga, quantita),
      })
    this.invii.set(pasto, invio)
    return invio
  }

  private diPasto = ({ tipo, data }: RigaPasto): Parametri => ({
    tipo,
    data: FormattaData(data, 'c'),
    idRicovero: this.ospite!.idRicovero,
  })

  eliminaRecord(riga: RigaPasto) {
    return this.esegui(async () => {
      try {
        await bloccando(() => leggi(`${PASTI}/delete`, this.diPasto(riga)))
      } finally {
        // Read the meals again after a failure, too: only the server knows what has become of them.
        void this.aggiornaStore()
      }
    })
  }

  vediStorico(riga: RigaPasto) {
    this.storico = new FonteElenco<RigaStorico>('/zel/qim/vz/ws/parametri/alimentazione/storico', () => this.diPasto(riga))
    void this.storico.aggiornaStore()
  }
}
