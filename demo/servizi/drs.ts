import { scala } from '../scala'

const fino = (massimo: number) => Array.from({ length: massimo + 1 }, (_, valore) => String(valore))

export default () =>
  scala({
    codice: 82,
    tipoTestata: 'Drs',
    nome: 'drs',
    voci: {
      aperturaocchi: fino(3),
      // Who can't speak for another reason has no score here.
      abilitacomunicazione: [...fino(4), 'T', 'D'],
      rispostamotoria: fino(5),
      nutrirsi: fino(3),
      sfinteri: fino(3),
      rassettarsi: fino(3),
      livellofunzionale: fino(5),
      impiegabilita: fino(3),
    },
  })
