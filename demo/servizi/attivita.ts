import { get, voce, type Argomento } from '../motore'

const AREE = ['Igiene', 'Alimentazione', 'Mobilizzazione', 'Animazione']
const ATTIVITA = ['Bagno assistito', 'Igiene del mattino', 'Aiuto al pasto', 'Idratazione', 'Cammino assistito', 'Laboratorio']

/** Choice lists around care activities, which filters of many screens share. */
export default (): Argomento => ({
  impostazioni: { '/zel/qim/vz/ws/schedaprofessionale/impostazioni/get': [{ numGiorni: 5 }] },
  servizi: {
    '/zel/qim/vz/ws/attivita/aree/listByProfilo': get('#idProfilo codFigProf', ({ idProfilo }) =>
      AREE.map((descrizione, i) => ({
        id: 401 + i,
        descrizione,
        idProfilo,
        coloreCodificaS2: ['#2f7fc1', '#8f5200', '#2c6e2f', '#7a3e9d'][i],
        iconaS2: '',
      })),
    ),
    '/zel/qim/vz/ws/attivita/anagrafica/cbox': get('#idProfilo #codArea? codFigProf', ({ codArea = 0 }) =>
      ATTIVITA.map((nome, i) => ({ ...voce(451 + i, nome), area: 401 + (i >> 1) })).filter(
        (a) => codArea <= 0 || a.area === codArea,
      ),
    ),
    '/zel/qim/vz/ws/gruppiutenti/impostaz/gruppi/cbox': get('#idProfilo #codArea utentiInGruppo?', () =>
      ['Gruppo mattino', 'Gruppo pomeriggio'].map((nome, i) => voce(481 + i, nome)),
    ),
    '/zel/qim/vz/ws/paiccc/interventipaiccc/cbox': get('', () =>
      ['Educativo', 'Assistenziale', 'Riabilitativo'].map((nome, i) => voce(491 + i, nome)),
    ),
  },
})
