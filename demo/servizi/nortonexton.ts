import { daA, scala } from '../dati/scala'

const CONDIZIONI = ['condGenerali', 'capMuoversi', 'statoMentale', 'incontinenza', 'capCamminare']
const PLUS = [
  'diabete',
  'ipertensione',
  'ematocritoMaschi',
  'ematocritoFemmine',
  'albuminetemia',
  'tempCorporea',
  'uso5Farmaci',
  'modStatoMentale',
]

export default () =>
  scala({
    codice: 7,
    tipoTestata: 'Norton',
    nome: 'norton',
    campi: 'punteggioMassimo nonSomministrabile rischioDec note',
    voci: {
      ...Object.fromEntries(CONDIZIONI.map((voce) => [voce, daA(4, 1)])),
      ...Object.fromEntries(PLUS.map((voce) => [voce, ['F', 'T']])),
    },
    correggi: (r) => -PLUS.filter((voce) => r[voce] === 'T').length,
    provvedimenti: true,
    altro: (punteggioMassimo) => ({
      punteggioMassimo,
      nonSomministrabile: 'F',
      rischioDec: punteggioMassimo > 10 ? '0' : '15',
      note: null,
    }),
  })
