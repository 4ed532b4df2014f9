import type { Argomento } from '../motore'
import { scala } from '../scala'

const CODICE = 201

export default (): Argomento => ({
  ...scala({
    codice: CODICE,
    tipoTestata: 'AbbeyPainScale',
    nome: 'abbeyPainScale',
    voci: Object.fromEntries([1, 2, 3, 4, 5, 6].map((n) => [`domanda${n}`, ['0', '1', '2', '3']])),
    altro: (punteggio) => ({ note: punteggio > 7 ? 'Durante la mobilizzazione' : null }),
  }),
  // It is opened from the professional cards alone.
  menu: {
    schedeProfessionali: [
      {
        codVideata: String(CODICE),
        classe: 'VZ.schede.schede.abbeyPainScale.AbbeyPainScale',
        descrizione: 'Abbey Pain Scale',
        idVoceAgenda: 10,
      },
    ],
  },
})
