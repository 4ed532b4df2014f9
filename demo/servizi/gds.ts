import type { Argomento } from '../motore'
import type { TipoRegistrazione } from '../registrazioni'
import type { Scheda } from '../dati/schede'

const VOCI = 30
const punteggio = (valoriTest: unknown) => String(valoriTest).replaceAll('0', '').length

/** Three scales with the same questions, each with registrations and bands of its own. */
const SCALE: (Pick<Scheda, 'codice' | 'tipoTestata' | 'fasce' | 'provvedimenti'> & { nome: string })[] = [
  {
    nome: 'gds',
    codice: 8,
    tipoTestata: 'Gds',
    fasce: [
      { fino: 9, descrizione: 'Nessuna depressione' },
      { fino: 19, descrizione: 'Depressione lieve' },
      { fino: 30, descrizione: 'Depressione grave' },
    ],
    provvedimenti: true,
  },
  {
    nome: 'adl',
    codice: 19,
    tipoTestata: 'Adl',
    fasce: [
      { fino: 14, descrizione: 'Autonomia conservata' },
      { fino: 30, descrizione: 'Autonomia ridotta' },
    ],
  },
  {
    nome: 'iadl',
    codice: 27,
    tipoTestata: 'Iadl',
    fasce: [
      { fino: 14, descrizione: 'Autonomo nelle attività strumentali' },
      { fino: 30, descrizione: 'Da aiutare nelle attività strumentali' },
    ],
  },
]

export default (): Argomento => ({
  registrazioni: SCALE.map(({ nome, tipoTestata }): TipoRegistrazione => ({
    base: `/zel/qim/vz/ws/skval/${nome}`,
    campi: 'valoriTest note',
    tipoTestata,
    storia: {
      ogni: 60,
      quante: 8,
      campi: (caso) => {
        const umore = caso.decimale(0.2, 0.7)
        const valoriTest = Array.from({ length: VOCI }, () => (caso.forse(umore) ? '1' : '0')).join('')
        return { valoriTest, scadenza: 306, note: caso.forse(0.3) ? 'Ha risposto con calma, nella sua stanza' : null }
      },
    },
    seSalva: [({ valoriTest }) => !/^[01]{30}$/.test(String(valoriTest)) && 'Il test non è completo'],
  })),
  schede: SCALE.map(({ nome: _, ...scheda }) => ({
    ...scheda,
    massimo: VOCI,
    andamento: ({ valoriTest }) => ({ punteggio: punteggio(valoriTest) }),
  })),
})
