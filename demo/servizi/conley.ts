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
      { fino: 1, descrizione: 'Rischio di caduta minimo' },
      { fino: 5, descrizione: 'Rischio di caduta moderato' },
      { fino: 10, descrizione: 'Rischio di caduta alto' },
    ],
    incompleta: () => true,
    provvedimenti: true,
    altro: (punteggioMassimo) => ({ punteggioMassimo, nonSomministrabile: 'F' }),
  })
