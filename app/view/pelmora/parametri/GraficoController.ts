import { leggiData } from '@/data/date'
import { leggi, ZelRootServer, type Parametri } from '@/data/http'
import type { Ospite } from '@/data/ZEL'
import { Messaggio, mostraErrore } from '@/std/messaggi'
import { unoAllaVolta } from '@/std/ordine'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'
import type { DatiGrafico } from '@/view/zel-utils/componenti/all/grafico'
import { disegno, type RigaGrafico } from './grafico'
import type { NomeGrafico } from './linguette'

export interface BagGrafico {
  parametro: NomeGrafico
  anagraficaExtra: Ospite
  /** The visit that the chart was opened from. */
  dataRegistrazione: Date
}

/** Which visits to draw. */
interface Ricerca {
  tipoRicerca: 1 | 2 | 3
  registrazioni: number | null
  dataDal: Date | null
  oraDalle: number | null
  dataAl: Date | null
  oraAlle: number | null
  dataGiornata: Date | null
}

const GIORNI = 365
const giorniDopo = (data: Date, giorni = 0) => new Date(data.getFullYear(), data.getMonth(), data.getDate() + giorni)

const TIPI = {
  /** The last so many. */
  1: {
    query: ({ registrazioni }: Ricerca): Parametri => ({ registrazioni }),
    rifiuto: ({ registrazioni }: Ricerca) => Number(registrazioni) > 100 && 'MSG_LIMITEREGISTRAZIONI',
  },
  /** A period. */
  2: {
    query: ({ dataDal: dal, dataAl: al, oraDalle, oraAlle }: Ricerca): Parametri => ({
      dal,
      al,
      ...(oraDalle !== null && oraAlle !== null && { oraDalle, oraAlle }),
    }),
    rifiuto({ dataDal: dal, dataAl: al }: Ricerca) {
      if (!dal || !al) return false
      return al < dal ? 'MSG_LIMITE_DATE' : al > giorniDopo(dal, GIORNI) && 'MSG_LIMITEMAX_DATE_GRAFICO'
    },
  },
  /** A day. */
  3: {
    query: ({ dataGiornata }: Ricerca): Parametri => ({ dal: dataGiornata, al: dataGiornata }),
    rifiuto: () => false as const,
  },
}

/** A parameter of a resident over time. */
export class GraficoController extends ControllerModulo<Ricerca, BagGrafico> {
  disegno: DatiGrafico | null = null

  override init() {
    const giorno = giorniDopo(this.zelConfig.dataRegistrazione)
    this.record = {
      tipoRicerca: 1,
      registrazioni: 10,
      dataDal: giorniDopo(giorno, -GIORNI),
      oraDalle: 0,
      dataAl: giorno,
      oraAlle: 23,
      dataGiornata: giorno,
    }
    return this.aggiornaStore()
  }

  async tapMostra() {
    const rifiuto = TIPI[this.record.tipoRicerca].rifiuto(this.record)
    if (rifiuto) await Messaggio('ATTENZIONE', rifiuto)
    else if (this.campiValidi()) await this.aggiornaStore()
  }

  readonly aggiornaStore = unoAllaVolta(async () => {
    const { parametro, anagraficaExtra } = this.zelConfig
    const filtro = this.record.tipoRicerca
    try {
      const righe = await leggi<RigaGrafico[] | null>(`${ZelRootServer}/zel/qim/vz/ws/parametri/grafico`, {
        parametro,
        idRicovero: anagraficaExtra.idRicovero,
        filtro,
        ...TIPI[filtro].query(this.record),
      })
      this.mostra(righe ?? [])
    } catch (errore) {
      mostraErrore(errore)
    }
  })

  private mostra(righe: readonly RigaGrafico[]) {
    this.disegno = righe.length ? disegno(this.zelConfig.parametro, righe) : null
    if (!righe.length) void Messaggio('RICERCA', 'RISULTATO_VUOTO')
    else if (this.record.tipoRicerca === 2) {
      this.record.dataDal = giorniDopo(leggiData(righe[0]!.data)!)
      this.record.dataAl = giorniDopo(leggiData(righe.at(-1)!.data)!)
    }
  }
}
