import { leggiData } from '@/data/date'
import { leggi, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { FormattaData } from '@/std/date'
import { oggi } from '@/std/oggi'
import { idOperatore } from '@/std/operatore'
import { salvaRecord } from '@/std/salvataggio'
import { getServerTime } from '@/std/servizi'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { Pasto, RigaPasto, Settimana } from './pasti'

const PASTI = `${ZelRootServer}/zel/qim/vz/ws/parametri/alimentazione`

/** A row of what was annulled of a meal. */
export interface RigaStorico {
  id: number
  deletedData: string | null
  compilatoreNominativo: string
  tipoRecord: 'A' | 'I'
  quantita: number | null
}

/** A resident's meals, week by week; today's are recorded. */
export class AlimentazioneController extends ControllerVideata {
  /** Any day of the week on screen. */
  giorno = oggi()
  settimana: Settimana | null = null
  /** The meal whose quantities are being chosen. */
  pasto: Pasto | null = null
  storico: FonteElenco<RigaStorico> | null = null

  righe = new FonteElenco<RigaPasto>(
    (parametri) => this.leggiSettimana(parametri),
    () => ({ idRicovero: this.ospite?.idRicovero, data: this.giorno }),
  )

  /** The week's days and its meals come together or not at all: no meal stands under another week's dates. */
  private async leggiSettimana(parametri: Parametri) {
    const [testata, righe] = await Promise.all([
      leggi<Settimana[] | null>(`${ZelRootServer}/zel/qim/vz/ws/testate/temporali/get`, {
        tipoTestata: 'AlimentazioneIdratazione',
        ...parametri,
        gap: '3',
      }),
      leggi<RigaPasto[] | null>(`${PASTI}/list`, parametri),
    ])
    this.settimana = testata?.[0] ?? null
    return righe
  }

  get giorni(): Date[] {
    const lunedi = leggiData(this.settimana?.inizioRange)
    if (!lunedi) return []
    return Array.from({ length: 7 }, (_, i) => new Date(lunedi.getFullYear(), lunedi.getMonth(), lunedi.getDate() + i))
  }

  override init() {
    void super.init()
    return this.aggiornaStore()
  }
  override cambioOspite() {
    this.pasto = this.storico = null
    void this.aggiornaStore()
  }
  async aggiornaStore() {
    if (this.ospite) await this.righe.aggiornaStore()
  }

  vai(giorno: Date) {
    this.giorno = giorno
    return this.aggiornaStore()
  }

  /** Records what was eaten and drunk of a meal, in parts of one. */
  salvaForm({ id, tipo }: RigaPasto, alimentazione = 1, idratazione = 1) {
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
      const busta = await salvaRecord(`${PASTI}/save`, [
        { ...comuni, tipoRecord: 'A', quantita: alimentazione },
        { ...comuni, tipoRecord: 'I', quantita: idratazione },
      ])
      if (!busta) return
      this.pasto = null
      await this.aggiornaStore()
    })
  }

  private diPasto = ({ tipo, data }: RigaPasto): Parametri => ({
    tipo,
    data: FormattaData(data, 'c'),
    idRicovero: this.ospite!.idRicovero,
  })

  eliminaRecord(riga: RigaPasto) {
    return this.esegui(async () => {
      await leggi(`${PASTI}/delete`, this.diPasto(riga))
      await this.aggiornaStore()
    })
  }

  vediStorico(riga: RigaPasto) {
    this.storico = new FonteElenco<RigaStorico>('/zel/qim/vz/ws/parametri/alimentazione/storico', () => this.diPasto(riga))
    void this.storico.aggiornaStore()
  }
}
