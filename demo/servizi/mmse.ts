import { json, Rifiuto, scrive, type Argomento } from '../motore'
import type { Campi } from '../registrazioni'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/skval/mmse'
/** The items, each with its highest score. */
const VOCI = Object.entries({
  orientamento: 5,
  spazio: 5,
  memoria: 3,
  attenzione: 5,
  richiamo: 3,
  linguaggio: 2,
  ripetizione: 1,
  compito: 3,
  ordine: 1,
  frase: 1,
  copiaDisegno: 1,
})
const somma = (r: Campi) => VOCI.reduce((totale, [voce]) => totale + (Number(r[voce]) || 0), 0)
const prevista = (risposta: unknown, massimo: number) => /^\d$/.test(String(risposta)) && Number(risposta) <= massimo

interface Salvataggio {
  mmse?: Campi
  allegato?: { idTestata: number | null; tipo: string; nomeFile: string; base64: string; idRicovero: number }
}

export default (struttura: Struttura): Argomento => ({
  registrazioni: [
    {
      base: BASE,
      tipoTestata: 'MiniMental',
      verbi: { save: 'registra' },
      storia: {
        ogni: 60,
        campi: (caso, _quando, chi) => {
          const lucido = 0.55 + (chi % 4) / 8
          const risposte = Object.fromEntries(
            VOCI.map(([voce, massimo]) => [voce, String(Math.round(massimo * Math.min(1, lucido + caso.numero() * 0.3)))]),
          )
          const campi = { ...risposte, memoriaTent: caso.intero(1, 4), note: null, nonSomministrabile: 'F', scadenza: 307 }
          return { ...campi, punteggioMassimo: somma(campi) }
        },
      },
      seSalva: [
        (r) =>
          r.nonSomministrabile !== 'T' &&
          VOCI.some(([voce, massimo]) => !prevista(r[voce], massimo) && !(voce === 'richiamo' && !r[voce])) &&
          'Il test non è completo',
        (r) => r.punteggioMassimo !== somma(r) && 'Il punteggio non corrisponde alle risposte',
      ],
    },
  ],
  schede: [
    {
      codice: 4,
      tipoTestata: 'MiniMental',
      massimo: 30,
      fasce: [
        [17, 'Decadimento cognitivo grave'],
        [23, 'Decadimento cognitivo lieve'],
        [33, 'Nessun decadimento cognitivo'],
      ],
      andamento: (r) => ({ punteggio: somma(r) }),
      provvedimenti: true,
    },
  ],
  servizi: {
    // The registration travels together with what the resident has drawn.
    [`${BASE}/registra`]: scrive(
      json('', async (_, chiamata) => {
        const { mmse, allegato } = chiamata.corpo as Salvataggio
        if (!mmse) throw new Rifiuto('Manca il parametro mmse', 400)
        const salva = struttura.archivi.get('MiniMental')!.servizi()[`${BASE}/registra`]!
        const risposta = salva.rispondi(mmse as never, { ...chiamata, corpo: mmse }) as Response
        const { data } = (await risposta.clone().json()) as { data: { id: number; idRicovero: number } }
        if (allegato) {
          if (allegato.idRicovero !== data.idRicovero) throw new Rifiuto('Il disegno è di un altro ospite')
          struttura.allega({ ...allegato, idTestata: data.id })
        }
        return risposta
      }),
    ),
  },
})
