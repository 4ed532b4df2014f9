import { anchePerPiu, conNota, piu, schedeAree, siNo, testi, tolta, una } from '../dati/aree'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/skgordon'

/** The functional patterns, with every kind of question. */
export default (struttura: Struttura) =>
  schedeAree({
    base: BASE,
    impostazioni: `${BASE}/imp`,
    tipoTestata: 'VzGordonTe',
    nomi: { aree: 'modelli/listByIdProfilo', domande: 'domande/listByIdModello', risposte: 'risposte/listByIdDomanda' },
    nuovoId: () => struttura.nuovoId(),
    schede: {
      '': {
        da: 41,
        aree: [
          {
            titolo: 'Percezione e gestione della salute',
            domande: [
              una('Come giudica la propria salute?', 'Buona', 'Discreta', 'Scadente', conNota('Non sa dirlo')),
              siNo('Segue le indicazioni dei curanti', 'notaObbligatoriaConNo'),
              testi('Che cosa si aspetta dal soggiorno?', 'Aspettative'),
            ],
          },
          {
            titolo: 'Nutrizione e metabolismo',
            domande: [
              piu(
                'Difficoltà ai pasti',
                'Masticazione',
                'Deglutizione',
                anchePerPiu('Intolleranze'),
                'Inappetenza',
                tolta('Nausea'),
              ),
              siNo('Usa integratori', 'notaObbligatoriaConSi'),
              testi('Preferenze', 'Cibi graditi', 'Cibi rifiutati', 'Bevande'),
            ],
          },
          {
            titolo: 'Eliminazione',
            domande: [
              una('Alvo', 'Regolare', 'Stipsi', 'Diarrea', conNota('Stomia')),
              siNo('Porta presidi per incontinenza', 'senzaNota'),
            ],
          },
          { titolo: 'Attività ed esercizio', spenta: true, domande: [una('Cammina', 'Da solo', 'Con aiuto')] },
          {
            titolo: 'Sonno e riposo',
            domande: [una('Qualità del sonno', 'Buona', 'Interrotta', 'Insonnia'), siNo('Riposa nel pomeriggio')],
          },
          { titolo: 'Sessualità', domande: [] },
        ],
      },
    },
  })
