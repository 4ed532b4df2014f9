import { ciascuno, numero, testo, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, punteggio, voti, type GruppoDomande } from '@/view/zel-utils/schede/domande'

const gruppo = <C extends string>(quale: number, ...codici: C[]): GruppoDomande<`domanda${C}`> => ({
  titolo: `FIM_DOMANDE_GRP_${quale}`,
  domande: codici.map((codice) => ({
    name: `domanda${codice}` as const,
    label: `FIM_DOMANDA_${codice}`,
    itemsCfg: voti(0, 7),
    nomeBreve: `FIM_DOMANDA_${codice}`,
  })),
})

const MOTORIE = [
  gruppo(1, 'A', 'B', 'C', 'D', 'E', 'F'),
  gruppo(2, 'G', 'H'),
  gruppo(3, 'I', 'J', 'K'),
  gruppo(4, 'L1', 'L2', 'M'),
]
const COGNITIVE = [gruppo(5, 'N1', 'N2', 'O1', 'O2'), gruppo(6, 'P', 'Q', 'R')]
export const FIM = [...MOTORIE, ...COGNITIVE]

/** Activities that are done in one of two ways: both are rated, and the one chosen here counts. */
export const PRIORITA = (['L', 'N', 'O'] as const).map((lettera) => ({
  name: `priorita${lettera}` as const,
  modi: [`domanda${lettera}1`, `domanda${lettera}2`],
  itemsCfg: ['1', '2'].map((modo) => ({ html: `FIM_DOMANDA_${lettera}${modo}`, zelInputValue: modo })),
}))

export const LEGENDA = [
  { titolo: 'FIM_AUTOSUFF', livelli: [7, 6] },
  { titolo: 'FIM_NO_AUTOSUFF_PARZ', livelli: [5, 4, 3] },
  { titolo: 'FIM_NO_AUTOSUFF_COMPL', livelli: [2, 1] },
].map(({ titolo, livelli }) => ({ titolo, voci: livelli.map((livello) => [livello, `FIM_LEGENDA_${livello}`] as const) }))

export const fim = {
  id: numero,
  ...campiRisposte(FIM),
  ...ciascuno(PRIORITA, testo),
  note: testo,
  scadenza: valore,
}
export type Fim = RecordDi<typeof fim>

export function punteggi(record: Fim) {
  const escluse = PRIORITA.flatMap(({ name, modi }) => modi.filter((_, i) => record[name] !== String(i + 1)))
  const contate = { ...record, ...Object.fromEntries(escluse.map((domanda) => [domanda, null])) }
  return { motorio: punteggio(MOTORIE, contate), cognitivo: punteggio(COGNITIVE, contate) }
}
