import { daA, scala } from '../dati/scala'

export default () =>
  scala({
    codice: 96,
    tipoTestata: 'Cgii',
    nome: 'cgii',
    voci: { domanda1: daA(1, 7) },
    fasce: [
      { fino: 3, descrizione: 'Migliorato' },
      { fino: 4, descrizione: 'Invariato' },
      { fino: 7, descrizione: 'Peggiorato' },
    ],
    provvedimenti: true,
  })
