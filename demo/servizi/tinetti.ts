import type { Argomento } from '../motore'
import type { Campi } from '../registrazioni'
import { daA, scala } from '../dati/scala'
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

export default ({ archivi }: Struttura): Argomento =>
  scala({
    codice: 5,
    tipoTestata: 'Tinetti',
    nome: 'tinetti',
    campi: 'punteggioMassimo nonSomministrabile progrMorse note',
    voci: Object.fromEntries(VOCI.map(([voce, massimo]) => [voce, daA(massimo, 0)])),
    fasce: [
      { fino: 18, descrizione: 'Rischio di caduta alto' },
      { fino: 23, descrizione: 'Rischio di caduta moderato' },
      { fino: 28, descrizione: 'Rischio di caduta basso' },
    ],
    provvedimenti: true,
    altro: (punteggioMassimo) => ({ punteggioMassimo, nonSomministrabile: 'F', note: null, progrMorse: null }),
    seSalva: [
      ({ id, data, idRicovero }) =>
        archivi
          .get('Tinetti')!
          .elenco(Number(idRicovero))
          .some((altra) => altra.id !== id && !altra.deletedData && altra.data.slice(0, 10) === data.slice(0, 10)) &&
        "?L'ospite ha già una valutazione Tinetti in questa data. Salvare lo stesso?",
    ],
    andamento: (r) => {
      const [andatura, equilibrio] = [somma(ANDATURA, r), somma(EQUILIBRIO, r)]
      return { andatura, equilibrio, totale: andatura + equilibrio }
    },
  })
