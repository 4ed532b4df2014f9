import { daA, scala } from '../dati/scala'

export default () =>
  scala({
    codice: 96,
    tipoTestata: 'Cgii',
    nome: 'cgii',
    voci: { domanda1: daA(1, 7) },
    fasce: [
      [3, 'Migliorato'],
      [4, 'Invariato'],
      [7, 'Peggiorato'],
    ],
    provvedimenti: true,
  })
