import { numero, testo, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, voti } from '@/view/zel-utils/schede/domande'

const VOCI = ['iniziare', 'attenzione', 'localizzare', 'usoPosate', 'masticazioneDeglutizione', 'terminare'] as const

export const EBS = [
  { titolo: 'INDICATORI', domande: VOCI.map((name, i) => ({ name, label: `EBS_DOMANDA${i + 1}`, itemsCfg: voti(0, 3) })) },
]
export const LEGENDA = [{ voci: [0, 1, 2, 3].map((voto) => [voto, `EBS_LEGENDA${voto + 1}`] as const) }]

export const ebs = { id: numero, ...campiRisposte(EBS), note: testo, scadenza: valore }
export type Ebs = RecordDi<typeof ebs>
