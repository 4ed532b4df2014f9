import { numero, spunta, testo, valore, type RecordDi } from '@/data/RecordStore'
import { traduci } from '@/std/traduci'
import { campiRisposte, nonCompilato, voti, type Domanda } from '@/view/zel-utils/schede/domande'

/** A symptom, from none to the worst that there is. */
const sintomo = <K extends string>(name: K, nome: string, peggio = `${nome}_PEGGIO`): Domanda<K> => ({
  name,
  itemsCfg: voti(0, 10),
  get label() {
    return `${traduci(nome)} (0 = ${traduci('ESAS_NIENTE')}, 10 = ${traduci(peggio)})`
  },
  get manca() {
    return nonCompilato(nome)
  },
})

export const ESAS = [
  {
    domande: [
      sintomo('dolore', 'ESAS_DOLORE'),
      sintomo('stanchezza', 'ESAS_STANCHEZZA'),
      sintomo('nausea', 'ESAS_NAUSEA'),
      sintomo('depressione', 'ESAS_DEPRESSIONE'),
      sintomo('ansia', 'ESAS_ANSIA'),
      sintomo('sonnolenza', 'ESAS_SONNOLENZA', 'ESAS_SONNOLENZA_PEGGIO_PEGGIO'),
      sintomo('mancanzaAppetito', 'ESAS_MANCANZA_APPETITO'),
      sintomo('malessere', 'ESAS_MALESSERE'),
      sintomo('difficoltaRespiro', 'ESAS_DIFF_RESP'),
      sintomo('altro', 'ESAS_ALTRO'),
    ],
  },
]

/** Why somebody else has filled it in. */
export const MOTIVI = [
  ['motivoRifiuto', 'ESAS_RIFIUTO_PAZIENTE'],
  ['motivoProblemiCognitivi', 'ESAS_PROBLEMI_FISICI'],
  ['motivoProblemiOrganizzativi', 'ESAS_PROBLEMI_ORG'],
  ['motivoAltro', 'ESAS_PROBLEMI_ALTRO'],
] as const

export const esas = {
  id: numero,
  autoCompilato: spunta,
  medCompilato: spunta,
  famCompilato: spunta,
  motivoRifiuto: spunta,
  motivoProblemiCognitivi: spunta,
  motivoProblemiOrganizzativi: spunta,
  motivoAltro: spunta,
  ...campiRisposte(ESAS),
  note: testo,
  scadenza: valore,
}
export type Esas = RecordDi<typeof esas>
