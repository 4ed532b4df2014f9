import type { Caso } from '../caso'
import { get, type Argomento } from '../motore'
import type { Registrazione } from '../registrazioni'

const numero = (r: Registrazione, campo: string) => Number(r[campo] ?? NaN)

/** One visit in eight finds somebody unwell: fever, fast heart, low saturation. */
function visita(caso: Caso) {
  const male = caso.forse(1 / 8)
  const pressioneMaxOrto = male ? caso.intero(165, 195) : caso.intero(112, 145)
  return {
    pressioneMaxOrto,
    pressioneMinOrto: pressioneMaxOrto - caso.intero(38, 62),
    frequenza: male ? caso.intero(105, 128) : caso.intero(58, 92),
    freqRespiratoria: male ? caso.intero(24, 30) : caso.intero(13, 19),
    temperatura: male ? caso.decimale(38, 39.4) : caso.decimale(35.9, 36.9),
    spo2: male ? caso.intero(86, 91) : caso.intero(94, 99),
    curvaGli: caso.forse(0.4) ? caso.intero(78, 210) : null,
    peso: caso.forse(0.2) ? caso.decimale(44, 82) : null,
    altezza: null,
    avpu: 0,
    malattiaAcuta: male ? 'T' : 'F',
    dolore: male ? 'T' : 'F',
    note: male ? 'Ospite affaticato, avvisato il medico di turno.' : null,
  }
}

/** Vital parameters. */
export default (): Argomento => ({
  registrazioni: [
    {
      base: '/zel/qim/vz/ws/parametri/visite',
      tipoTestata: 'Visite',
      storia: { ogni: 2, quante: 90, campi: visita },
      calcola: (r) => ({
        punteggioMews: [numero(r, 'temperatura') >= 38.5, numero(r, 'frequenza') > 100].filter(Boolean).length * 2,
      }),
      seSalva: [
        (r) => numero(r, 'pressioneMinOrto') > numero(r, 'pressioneMaxOrto') && 'La pressione minima supera la massima',
        (r) => numero(r, 'temperatura') > 42 && '?La temperatura supera i 42 °C. Confermare il valore?',
        (r) => numero(r, 'temperatura') >= 38 && '$Temperatura elevata: avvisare il medico di turno',
      ],
    },
  ],
  impostazioni: {
    '/zel/qim/vz/ws/parametri/impostazioni/getbyprofilo': {
      skMews: 'T',
      skNews: 'F',
      visualizzaTestAlcool: 'T',
      visualizzaTestDroghe: 'T',
      visualizzaGravidanza: 'F',
      ggPrecedentiWarning: 7,
    },
    '/zel/qim/vz/ws/protocovid/impostazioni/getbyidprofilo': { abilita: 'T' },
  },
  risposte: {
    '3/10': ['Regolare', 'Stipsi', 'Diarrea', 'Assente da 3 giorni'],
    '3/20': ['Eupnoica', 'Dispnoica', 'Cheyne-Stokes'],
    '3/30': ['Ritmica', 'Aritmica'],
    '3/40': ['Autonoma', 'Con aiuto', 'Allettato'],
    '3/60': ['Tranquillo', 'Agitato', 'Confuso', 'Aggressivo'],
    '3/70': ['Regolare', 'Interrotto', 'Insonne'],
    '3/1230': ['Tosse', 'Perdita del gusto', 'Perdita dell’olfatto', 'Mal di gola'],
    '5/40': ['A riposo', 'Durante il pasto', 'Durante l’igiene', 'Durante il cammino'],
  },
  servizi: {
    '/zel/qim/vz/ws/parametri/visite/bmi': get('#idRicovero peso? altezza?', ({ peso, altezza = '160' }) =>
      peso ? Math.round((Number(peso) / (Number(altezza) / 100) ** 2) * 100) / 100 : null,
    ),
  },
})
