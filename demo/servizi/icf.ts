import { testoData } from '@/data/date'
import { Caso } from '../caso'
import { get, type Argomento } from '../motore'
import { OPERATORI } from '../dati/operatori'
import { STATI } from '../registrazioni'
import type { Struttura } from '../struttura'

/** The abilities that are assessed; some entries from another system have no code or no description. */
const CODICI: [icf: string | null, descrizione: string | null, istruzioni?: string][] = [
  ['d450', 'Camminare', 'Con deambulatore, sempre accompagnata'],
  ['d510', 'Lavarsi'],
  ['d550', 'Mangiare', 'Dieta morbida, seduta a 90 gradi'],
  ['d310', 'Comunicare con - ricevere - messaggi verbali'],
  ['b114', "Funzioni dell'orientamento"],
  ['b134', null],
  [null, null],
]
const QUALIFICATORI = [
  '_P_Nessuna difficoltà',
  '_P_Difficoltà lieve',
  '_P_Difficoltà media',
  '_C_Difficoltà grave',
  'Difficoltà completa',
]
const GIORNO = 86_400_000

/** The residents' abilities, by the International Classification of Functioning. */
export default ({ inizio, ospite }: Struttura): Argomento => {
  /** Each code was assessed three times; the newest comes first. */
  const valutazioni = (idRicovero: number) => {
    const caso = new Caso(`icf ${ospite(idRicovero).idRicovero}`)
    return CODICI.map(([icf, descrizione, istruzioniOperative = null], i) =>
      [0, 1, 2].map((volta) => {
        const quanto = caso.intero(0, 4)
        const { tipoBlocco, deletedData, compilatore } = STATI[volta === 1 ? i : 0]!
        return {
          id: 60_000 + i * 10 + volta,
          icf: icf && `${icf}.${quanto}`,
          descrizione,
          descrizioneQualificatori: icf && QUALIFICATORI[quanto],
          istruzioniOperative,
          note: caso.forse(0.4) ? 'Osservata durante il mattino' : null,
          data: testoData(new Date(inizio.getTime() - (volta * 90 + i * 3 + 1) * GIORNO)),
          compilatoreNominativo: OPERATORI.find(({ id }) => id === compilatore)!.descr,
          ...{ tipoBlocco, deletedData, pti: null, pri: null },
        }
      }),
    )
  }
  return {
    servizi: {
      '/zel/qim/vz/ws/icf/utenti/list': get('#idRicovero attuali #idProfilo? @dataAl? #maxResults?', (chieste) => {
        const prima = chieste.dataAl ? testoData(chieste.dataAl) : '9999'
        return valutazioni(chieste.idRicovero).flatMap((sue) => {
          const note = sue.filter(({ data }) => data < prima)
          return chieste.attuali === 'T' ? note.slice(0, 1) : note
        })
      }),
    },
  }
}
