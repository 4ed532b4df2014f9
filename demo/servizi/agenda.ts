import { busta, get, json, Rifiuto, scrive, type Argomento } from '../motore'
import type { RichiestaAgenda, Struttura } from '../struttura'

const FREQUENZE: [descFreq: string, tipo: string, numero: number][] = [
  ['Ogni giorno', 'G', 1],
  ['Ogni 3 giorni', 'G', 3],
  ['Ogni settimana', 'S', 1],
  ['Ogni 2 settimane', 'S', 2],
  ['Ogni mese', 'M', 1],
  ['Ogni 3 mesi', 'M', 3],
  ['Ogni 6 mesi', 'M', 6],
  ['Ogni anno', 'M', 12],
  ['Al bisogno', 'X', 0],
]

/** When registrations fall due: validities, and the agenda in which they are put. */
export default (struttura: Struttura): Argomento => ({
  impostazioni: { '/zel/qim/vz/ws/agenda/impostazioni/getbyidprofilo': [{ ggPrec: 7, ggSucc: 14 }] },
  servizi: {
    '/zel/qim/vz/ws/genQim/tgen/frequenze/list': get('altro', () =>
      FREQUENZE.map(([descFreq, tipo, numero], i) => ({ id: 301 + i, descFreq, tipo, numero, altro: 'T' })),
    ),
    '/zel/qim/vz/ws/agenda/save': scrive(
      json('#idVoceAgenda #idRiferimento funzione @dataScadenza #idRicovero', ({ idRiferimento }, { corpo }) => {
        if (struttura.agenda.some((v) => v.idRiferimento === idRiferimento)) throw new Rifiuto('La registrazione è già in agenda')
        return struttura.mettiInAgenda(corpo as RichiestaAgenda)
      }),
    ),
    '/zel/qim/vz/ws/agenda/delete': scrive(
      json('', (_, { corpo }) => {
        const [id] = corpo as number[]
        if (!struttura.agenda.some((v) => v.id === id)) throw new Rifiuto('La voce non è più in agenda')
        struttura.agenda = struttura.agenda.filter((v) => v.id !== id)
        return busta({ message: 'Voce eliminata' })
      }),
    ),
  },
})
