import { numero, testo, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, voti } from '@/view/zel-utils/schede/domande'

const VOCI = ['domanda1', 'domanda2', 'domanda3', 'domanda4', 'domanda5', 'domanda6'] as const

export const ABBEY = [{ domande: VOCI.map((name, i) => ({ name, label: `ABBEY_PAIN_DOMANDA_${i + 1}`, itemsCfg: voti(0, 3) })) }]

/** How strong the pain is: the scale's own bands, whatever the server has for its code. */
export const DOLORE = [
  { punteggioMin: 0, punteggioMax: 2, descrizione: 'ABBEY_PAIN_DOLORE_0' },
  { punteggioMin: 3, punteggioMax: 7, descrizione: 'ABBEY_PAIN_DOLORE_1' },
  { punteggioMin: 8, punteggioMax: 13, descrizione: 'ABBEY_PAIN_DOLORE_2' },
  { punteggioMin: 14, punteggioMax: 18, descrizione: 'ABBEY_PAIN_DOLORE_3' },
]

export const abbey = { id: numero, ...campiRisposte(ABBEY), note: testo, scadenza: valore }
export type Abbey = RecordDi<typeof abbey>
