import type { Caso } from '../caso'
import type { Argomento } from '../motore'
import type { Regola } from '../registrazioni'

/** The index of a therapeutic effect over each level of side effects. */
const EFFICACIA = {
  efficacia4: [4, 2, 1.33, 1],
  efficacia3: [3, 1.5, 1, 0.75],
  efficacia2: [2, 1, 0.67, 0.5],
  efficacia1: [1, 0.5, 0.33, 0.25],
}
const VOCI_EFFICACIA = Object.entries(EFFICACIA)

const voto = (caso: Caso, min: number, max: number) => String(caso.intero(min, max))
const senzaVoto =
  (...voci: string[]): Regola =>
  (r) =>
    voci.some((voce) => !/^[1-7]$/.test(String(r[voce]))) && 'Il test non è completo'

export default (): Argomento => ({
  registrazioni: [
    {
      base: '/zel/qim/vz/ws/skval/cgi',
      tipoTestata: 'Cgi',
      storia: {
        ogni: 45,
        quante: 8,
        campi: (caso) => {
          // The effect was mostly judged at one level.
          const [giudicata] = caso.uno(VOCI_EFFICACIA)
          const efficacia = VOCI_EFFICACIA.map(([voce, indici]) => [voce, voce === giudicata ? caso.uno(indici) : null])
          return { gravita: voto(caso, 3, 6), miglioramento: voto(caso, 2, 5), ...Object.fromEntries(efficacia), scadenza: 306 }
        },
      },
      seSalva: [
        senzaVoto('gravita', 'miglioramento'),
        (r) =>
          VOCI_EFFICACIA.some(([voce, indici]) => r[voce] != null && !indici.includes(Number(r[voce]))) &&
          'Indice di efficacia non previsto',
      ],
    },
    {
      base: '/zel/qim/vz/ws/skval/cgii',
      tipoTestata: 'Cgii',
      storia: { ogni: 45, quante: 8, campi: (caso) => ({ domanda1: voto(caso, 2, 5), scadenza: 306 }) },
      seSalva: [senzaVoto('domanda1')],
    },
  ],
  schede: [
    { codice: 86, tipoTestata: 'Cgi', massimo: 7, andamento: ({ gravita }) => ({ punteggio: Number(gravita) }) },
    {
      codice: 96,
      tipoTestata: 'Cgii',
      massimo: 7,
      fasce: [
        [3, 'Migliorato'],
        [4, 'Invariato'],
        [7, 'Peggiorato'],
      ],
      andamento: ({ domanda1 }) => ({ punteggio: Number(domanda1) }),
      provvedimenti: true,
    },
  ],
})
