import { scala } from '../dati/scala'

const VOCI = [
  'lettura',
  'lavoriAMano',
  'animazione',
  'telefonate',
  'giochiSocieta',
  'segueLaTelevisione',
  'visiteFamiliari',
  'visiteAmici',
  'conversa',
  'qualcunoIstitutoLegato',
  'qualcunoFuoriLegato',
  'eUscito',
  'ospitatoDormire',
]

export default () =>
  scala({
    codice: 30,
    tipoTestata: 'Kane',
    nome: 'kane',
    campi: 'punteggioMassimo nonSomministrabile note',
    voci: Object.fromEntries(VOCI.map((voce) => [voce, [6, 3, 1, 0]])),
    altro: (punteggioMassimo) => ({
      punteggioMassimo,
      nonSomministrabile: 'F',
      note: punteggioMassimo < 20 ? 'Preferisce restare nella sua stanza' : null,
    }),
  })
