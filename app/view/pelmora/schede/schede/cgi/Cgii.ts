import { numero, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, risposta } from '@/view/zel-utils/schede/domande'

const risposte = [1, 2, 3, 4, 5, 6, 7].map((n) => risposta(String(n), `CGII_RISPOSTA${n}`))
export const CGII = [{ domande: [{ name: 'domanda1' as const, label: 'CGII_DOMANDA1', itemsCfg: risposte }] }]

export const cgii = { id: numero, ...campiRisposte(CGII), scadenza: valore }
export type Cgii = RecordDi<typeof cgii>
