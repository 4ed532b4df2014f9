import { leggiData, testoData } from '@/data/date'
import { get, type Argomento } from '../motore'

/** Pathologies with their ICD code, and problems without one. */
const NOTE: [icd: string | null, descrizione: string, stato: number][] = [
  ['401.1', 'Ipertensione arteriosa essenziale', 3],
  ['250.00', 'Diabete mellito di tipo 2', 3],
  [null, 'Disfagia ai liquidi', 1],
  ['427.31', 'Fibrillazione atriale', 3],
  ['486', 'Polmonite', 2],
  ['331.0', 'Malattia di Alzheimer', 3],
  [null, 'Insonnia', 1],
  ['715.95', "Artrosi dell'anca", 3],
  ['285.9', 'Anemia', 4],
  ['599.0', 'Infezione delle vie urinarie', 1],
]

/** The care home codes in two classifications, the day centre in the newest one; respite stays have a history of another kind. */
const IMPOSTAZIONI: Record<number, object> = {
  11: { tipoRemota: 1, tipoICD: 1, icpc: 'T' },
  12: { tipoRemota: 1, tipoICD: 3, icpc: 'F' },
  13: { tipoRemota: 2, tipoICD: 0, icpc: null },
}

/** The pathologies and problems of the residents. */
export default (): Argomento => ({
  registrazioni: [
    {
      base: '/zel/qim/vz/ws/anamnesi/patologie',
      storia: {
        ogni: 75,
        quante: 7,
        campi: (caso, quando, chi) => {
          const [icd, descrizionePatologia, stato] = NOTE[(chi + Math.floor(quando.getTime() / 6_480_000_000)) % NOTE.length]!
          return {
            tipo: icd ? 'P' : 'B',
            icd,
            icpc: null,
            descrizionePatologia,
            stato,
            etaEvento: caso.intero(62, 84),
            dataRiscontro: testoData(quando).slice(0, 10),
            ordine: 1,
          }
        },
      },
      filtra: (r, query) => {
        const [stati, al] = [query.getAll('stato'), leggiData(query.get('dataAl'))]
        return (!stati.length || stati.includes(String(r.stato))) && (!al || r.data <= testoData(al))
      },
    },
  ],
  servizi: {
    '/zel/qim/vz/ws/anamnesi/patologie/impostazioni/get': get('#idProfilo', ({ idProfilo }) => ({
      id: 800_000 + idProfilo,
      ...IMPOSTAZIONI[idProfilo],
    })),
  },
})
