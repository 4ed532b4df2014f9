import { leggiData } from '@/data/date'
import { leggi, Rifiuto, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { FormattaData } from '@/std/date'
import { oggi } from '@/std/oggi'
import { idOperatore } from '@/std/operatore'
import { salvaRecord } from '@/std/salvataggio'
import { getServerTime } from '@/std/servizi'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { RigaPasto, Settimana } from './pasti'

const PASTI = `${ZelRootServer}/zel/qim/vz/ws/parametri/alimentazione`

/** A row of what was annulled of a meal. */
export interface RigaStorico {
  id: number
  deletedData: string | null
  compilatoreNominativo: string
  tipoRecord: 'A' | 'I'
  quantita: number | null
}

const piu = (data: Date, giorni: number) => new Date(data.getFullYear(), data.getMonth(), data.getDate() + giorni)

/** A resident's meals, week by week; today's are recorded. */
export class AlimentazioneController extends ControllerVideata {
  /** Any day of the week on screen. */
  giorno = oggi()
  /** The part of a meal that was tapped, to choose the quantities. */
  tappata: RigaPasto | null = null
  storico: FonteElenco<RigaStorico> | null = null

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
    const lunedi = leggiData(this.settimana?.inizioRange) ?? piu(giorno, -((giorno.getDay() + 6) % 7))
    return Array.from({ length: 7 }, (_, i) => piu(lunedi, i))
  }

  override init() {
    void super.init()
    return this.aggiornaStore()
  }
  override cambioOspite() {
    this.tappata = this.storico = null
    void this.aggiornaStore()
  }
  async aggiornaStore() {
    if (this.ospite) await this.settimane.aggiornaStore()
  }

  vai(giorno: Date) {
    this.giorno = giorno
    return this.aggiornaStore()
  }

  /** Records what was eaten and drunk of a meal, in parts of one. */
  conferma({ id, tipo }: RigaPasto, alimentazione = 1, idratazione = 1) {
    return this.esegui(async () => {
      const data = await bloccando(getServerTime)
      const comuni = {
        codEnte: ZEL.parametriGenerali.codEnte,
        id,
        idRicovero: this.ospite!.idRicovero,
        tipo,
        compilatore: idOperatore(),
        data,
      }
      const { esito } = await salvaRecord(`${PASTI}/save`, [
        { ...comuni, tipoRecord: 'A', quantita: alimentazione },
        { ...comuni, tipoRecord: 'I', quantita: idratazione },
      ])
      if (esito === 'riuscito') this.tappata = null
      // Without an answer it may have been recorded all the same.
      if (esito !== 'rifiutato') void this.aggiornaStore()
    })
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
