import type { Argomento } from '../motore'
import type { Campi } from '../registrazioni'
import type { Struttura } from '../struttura'

/** The items, each with its highest score. */
const ANDATURA = {
  andInizioDeamb: 1,
  andLunghPassoDx: 1,
  andAltezzaPassoDx: 1,
  andLunghPassoSx: 1,
  andAltezzaPassoSx: 1,
  andSimmetria: 1,
  andContinuitaPasso: 1,
  andTraiettoria: 2,
  andTronco: 2,
  andCammino: 1,
}
const EQUILIBRIO = {
  eqDaSeduto: 1,
  eqAlzarsiSedia: 2,
  eqTentativo: 2,
  eqStazEretta5Sec: 2,
  eqStazErettaProl: 2,
  eqRomberg: 1,
  eqRombergSens: 2,
  eqGirarsi: 1,
  eqGirarsiStab: 1,
  eqSedersi: 2,
}
const VOCI = Object.entries({ ...ANDATURA, ...EQUILIBRIO })
const somma = (voci: object, registrazione: Campi) =>
  Object.keys(voci).reduce((totale, voce) => totale + Number(registrazione[voce]), 0)

const MESE = 30 * 86_400_000

export default ({ archivi, inizio }: Struttura): Argomento => ({
  registrazioni: [
    {
      base: '/zel/qim/vz/ws/skval/tinetti',
      tipoTestata: 'Tinetti',
      storia: {
        ogni: 30,
        // Month by month the resident walks a little worse.
        campi: (caso, quando) => {
          const forza = 0.55 + (0.035 * (inizio.getTime() - quando.getTime())) / MESE
          const risposte = VOCI.map(([voce, massimo]) => [voce, String(massimo - (caso.forse(forza) ? 0 : 1))])
          return { ...Object.fromEntries(risposte), scadenza: 306, note: null, nonSomministrabile: 'F', progrMorse: null }
        },
      },
      seSalva: [
        (r) => VOCI.some(([voce]) => !r[voce]) && 'Il test non è completo',
        ({ id, data, idRicovero }) =>
          archivi
            .get('Tinetti')!
            .elenco(Number(idRicovero))
            .some((altra) => altra.id !== id && !altra.deletedData && altra.data.slice(0, 10) === data.slice(0, 10)) &&
          "?L'ospite ha già una valutazione Tinetti in questa data. Salvare lo stesso?",
      ],
    },
  ],
  schede: [
    {
      codice: 5,
      tipoTestata: 'Tinetti',
      massimo: 28,
      fasce: [
        [18, 'Rischio di caduta alto'],
        [23, 'Rischio di caduta moderato'],
        [28, 'Rischio di caduta basso'],
      ],
      andamento: (r) => {
        const [andatura, equilibrio] = [somma(ANDATURA, r), somma(EQUILIBRIO, r)]
        return { andatura, equilibrio, totale: andatura + equilibrio }
      },
      provvedimenti: true,
    },
  ],
})
