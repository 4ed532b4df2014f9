import { scala } from '../dati/scala'
import type { PerSalvare } from '../motore'

const PESI = [2, 1, 1, 1, 2, 3]

export const perSalvare: PerSalvare = {
  'VZ.schede.schede.conley.Conley': Object.fromEntries(PESI.map((_, i) => [`domanda${i + 1}`, 'SI'])),
}

export default () =>
  scala({
    codice: 31,
    tipoTestata: 'Conley',
    nome: 'conley',
    campi: 'punteggioMassimo nonSomministrabile',
    voci: Object.fromEntries(PESI.map((peso, i) => [`domanda${i + 1}`, ['0', String(peso)]])),
    fasce: [
      [1, 'Rischio di caduta minimo'],
      [5, 'Rischio di caduta moderato'],
      [10, 'Rischio di caduta alto'],
    ],
    incompleta: () => true,
    provvedimenti: true,
    altro: (punteggioMassimo) => ({ punteggioMassimo, nonSomministrabile: 'F' }),
  })
