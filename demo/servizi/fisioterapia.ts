import { anchePerPiu, conNota, piu, schedeAree, siNo, testi, una } from '../dati/aree'
import type { Struttura } from '../struttura'

/** The physiotherapist's card. */
export default (struttura: Struttura) =>
  schedeAree({
    base: '/zel/qim/vz/ws/fisioterapia/sfkt',
    impostazioni: '/zel/qim/vz/ws/fisioterapia/impostaz/sfkt',
    tipoTestata: 'Fkt',
    nomi: { aree: 'modelli/listbyidprofilo', domande: 'domande/listbyidmodello', risposte: 'risposte/listbyiddomanda' },
    nuovoId: () => struttura.nuovoId(),
    schede: {
      '': {
        da: 61,
        aree: [
          {
            titolo: 'Valutazione motoria',
            domande: [
              una('Passaggio da seduto a in piedi', 'Autonomo', 'Con supervisione', conNota('Con aiuto'), 'Non eseguibile'),
              piu('Limitazioni articolari', 'Spalla', 'Anca', 'Ginocchio', anchePerPiu('Altra sede')),
              siNo('Dolore durante la mobilizzazione', 'notaObbligatoriaConSi'),
            ],
          },
          {
            titolo: 'Programma',
            domande: [
              piu('Trattamenti', 'Mobilizzazione passiva', 'Rinforzo muscolare', 'Rieducazione al passo', 'Terapia fisica'),
              testi('Obiettivi', 'A breve termine', 'A lungo termine'),
            ],
          },
        ],
      },
    },
  })
