import { catalogo, chiudi, inSitu, vitaEvento, vociDi } from '../dati/eventi'
import type { Argomento } from '../motore'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/eventi/stomia'
const AREA = 14

const OSSERVAZIONI = [
  'Stomia rosea, cute peristomale integra',
  'Feci formate, placca ben adesa',
  'Cute arrossata sul bordo inferiore, applicata pasta barriera',
  'Sacca sostituita, nessuna perdita',
]

/** Stomas, and the entries that follow them. */
export default (struttura: Struttura): Argomento => {
  const voci = vociDi(struttura, { base: BASE, tipoTestata: 'Stomia', fine: 'dataFine' })
  const { una: risposta, testo } = catalogo(struttura, AREA)
  return {
    registrazioni: [
      {
        base: BASE,
        campi: `
          inSitu dataPosizionamento motivazione tipo noteMotivazioni dataFine dataRimozione motivoRimozione note
          compilatoreMod dataMod codEnte codOspite schedaConvertita`,
        tipoTestata: 'Stomia',
        storia: {
          ogni: 90,
          quante: 3,
          campi: (caso, quando) =>
            vitaEvento(struttura, caso, quando, {
              campi: (data) => ({
                ...inSitu(caso, data),
                motivazione: risposta(caso, 30).id,
                tipo: risposta(caso, 20).id,
                noteMotivazioni: 'Autonoma nel cambio della sacca con supervisione',
              }),
              chiusura: (giorno, compilatoreMod) => ({
                dataFine: giorno,
                motivoRimozione: risposta(caso, 60).id,
                note: 'Ricanalizzazione eseguita senza complicanze',
                compilatoreMod,
                dataMod: giorno,
              }),
            }),
        },
        seSalva: [(r) => !r.tipo && 'Indicare il tipo di stomia'],
        alSalva: chiudi(struttura, 'dataFine'),
      },
      voci('monitoraggio', 'note', 3, (caso) => ({ note: caso.uno(OSSERVAZIONI) })),
      {
        ...voci('medicazioni', 'tipo tipoFormatted tempi tempiFormatted note', 4, (caso) => ({
          tipo: risposta(caso, 40).inputValueInt,
          tempi: risposta(caso, 70).inputValueInt,
          note: caso.uno(OSSERVAZIONI),
        })),
        calcola: (r) => ({ tipoFormatted: testo(40, r.tipo), tempiFormatted: testo(70, r.tempi) }),
      },
      {
        ...voci('sostituzioni', 'motivo motivoFormatted', 9, (caso) => ({ motivo: risposta(caso, 50).inputValueInt })),
        calcola: (r) => ({ motivoFormatted: testo(50, r.motivo) }),
      },
    ],
    risposte: {
      [`${AREA}/20`]: ['Colostomia', 'Ileostomia', 'Urostomia', 'Gastrostomia'],
      [`${AREA}/30`]: ['Neoplasia', 'Occlusione intestinale', 'Malattia infiammatoria', 'Disfagia grave'],
      [`${AREA}/40`]: ['Cambio placca e sacca', 'Cambio sacca', 'Pasta barriera'],
      [`${AREA}/50`]: ['Perdite ripetute', 'Cute irritata', 'Sostituzione programmata'],
      [`${AREA}/60`]: ['Ricanalizzazione', 'Fine indicazione', 'Complicanza'],
      [`${AREA}/70`]: ['Ogni giorno', 'A giorni alterni', 'Due volte alla settimana'],
    },
  }
}
