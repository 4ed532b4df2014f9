import { numero, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, voti } from '@/view/zel-utils/schede/domande'

const itemsCfg = voti(1, 7, (voto) => `CGII_RISPOSTA${voto}`)
export const CGII = [{ domande: [{ name: 'domanda1' as const, label: 'CGII_DOMANDA1', itemsCfg }] }]

export const cgii = { id: numero, ...campiRisposte(CGII), scadenza: valore }
export type Cgii = RecordDi<typeof cgii>
