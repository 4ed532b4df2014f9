import type { Caso } from '../caso'
import { catalogo, chiudi, inSitu, uniciInSitu, vitaEvento, vociDi } from '../dati/eventi'
import { get, voce, type Argomento, type PerAprire } from '../motore'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/eventi/catetere'
const EVENTO = { base: BASE, tipoTestata: 'Catetere', fine: 'dataRimozione' }

const ESITI = ['Negativo', 'Positivo', 'Contaminato'].map((esito, i) => voce(1 + i, 11 + i, esito))
const TERAPIE = ['Nessuna', 'Antibiotico mirato', 'Irrigazione'].map((terapia, i) => voce(1 + i, 21 + i, terapia))
const NOTE = [
  'Urine limpide, diuresi regolare',
  'Diuresi 1400 ml nelle 24 ore',
  'Meato arrossato, igiene ripetuta',
  'Piccole concrezioni nel circuito, sacca sostituita',
  'Urine torbide, avvisato il medico',
]

export const perAprire: PerAprire = { 'VZ.eventi.GridMonitoraggio': ['VZ.eventi.catetere.Catetere', 'BtnEditMonitoraggio'] }

/** Urinary catheters, and the entries that follow them. */
export default (struttura: Struttura): Argomento => {
  const { archivi } = struttura
  const voci = vociDi(struttura, EVENTO)
  const { una: risposta, testo } = catalogo(struttura, 10)
  const { seSalva, servizi } = uniciInSitu(struttura, EVENTO, "L'ospite ha già un catetere in situ")
  const extra = (elenco: typeof ESITI, valore: unknown) => elenco.find((v) => v.valore === valore)?.extra ?? ''

  const catetere = (caso: Caso, quando: Date) =>
    vitaEvento(struttura, caso, quando, {
      campi: (data) => ({
        ...inSitu(caso, data),
        motivazione: risposta(caso, 10).id,
        tipoCV: risposta(caso, 20).id,
        calibro: risposta(caso, 30).id,
        circuito: risposta(caso, 40).id,
        tipoPunta: risposta(caso, 50).id,
      }),
      chiusura: (giorno, compilatoreMod) => ({
        dataRimozione: giorno,
        motiviRimozione: risposta(caso, 60).id,
        notaRimozione: 'Minzione spontanea ripresa',
        compilatoreMod,
        dataMod: giorno,
      }),
    })

  return {
    registrazioni: [
      {
        base: BASE,
        campi: `
          inSitu dataPosizionamento motivazione tipoCV calibro circuito tipoPunta dataRimozione motiviRimozione
          motivoRimozione notaRimozione compilatoreMod dataMod codEnte codOspite schedaConvertita`,
        tipoTestata: 'Catetere',
        storia: { ogni: 40, quante: 4, campi: catetere },
        seSalva,
        alSalva: chiudi(struttura, 'dataRimozione'),
      },
      voci('monitor', 'note', 2, (caso) => ({ note: caso.uno(NOTE) })),
      {
        ...voci('sostituzioni', 'motivo motivoFormatted tipo tipoFormatted calibro calibroFormatted', 8, (caso) => ({
          motivo: risposta(caso, 10).inputValueInt,
          tipo: risposta(caso, 20).inputValueInt,
          calibro: risposta(caso, 30).inputValueInt,
        })),
        calcola: (r) => ({
          motivoFormatted: testo(10, r.motivo),
          tipoFormatted: testo(20, r.tipo),
          calibroFormatted: testo(30, r.calibro),
        }),
      },
      {
        ...voci('urinocoltura', 'esito esitoFormatted batterio terapia terapiaFormatted', 10, (caso) => ({
          esito: caso.uno(ESITI).valore,
          batterio: caso.uno(['', 'Escherichia coli', 'Proteus mirabilis']),
          terapia: caso.uno(TERAPIE).valore,
        })),
        calcola: (r) => ({ esitoFormatted: extra(ESITI, r.esito), terapiaFormatted: extra(TERAPIE, r.terapia) }),
      },
    ],
    risposte: {
      '10/10': ['Ritenzione urinaria', 'Monitoraggio della diuresi', 'Lesione da pressione sacrale', 'Fine vita'],
      '10/20': ['Foley a due vie', 'Foley a tre vie', 'Foley in silicone'],
      '10/30': ['Ch 12', 'Ch 14', 'Ch 16', 'Ch 18', 'Ch 20'],
      '10/40': ['Chiuso', 'Chiuso con urinometro', 'Aperto'],
      '10/50': ['Nelaton', 'Tiemann', 'Couvelaire'],
      '10/60': ['Fine indicazione', 'Ostruzione', 'Infezione', 'Rimozione accidentale'],
    },
    servizi: {
      ...servizi,
      [`${BASE}/ctrldata`]: get('#id', ({ id }) => {
        const date = ['monitor', 'sostituzioni', 'urinocoltura'].flatMap((servizio) =>
          archivi
            .get(`${BASE}/${servizio}`)!
            .elenco(id)
            .flatMap((r) => (r.deletedData ? [] : r.data)),
        )
        return date.sort().at(-1) ?? null
      }),
      [`${BASE}/urinocoltura/esito/cbox`]: get('', () => ESITI),
      [`${BASE}/urinocoltura/terapia/cbox`]: get('', () => TERAPIE),
    },
  }
}
