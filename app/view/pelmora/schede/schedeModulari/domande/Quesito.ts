import { inRighe, type Righe } from '@/data/http'
import { numero, testo, valore, type RecordDi } from '@/data/RecordStore'
import { uguali } from '@/view/zel-utils/campi/usaOpzioni'
import type { Domanda } from '@/view/zel-utils/schede/domande'

/** A question of a test, as the server defines it. */
export interface Quesito {
  id: number
  descrizione: string
  risposte?: Righe<{ id: number; descrizione: string; punteggio: number | null }>
  /**
   * Two questions may belong together: one of them is only asked where the other one has a certain answer. `valore` names that
   * answer on the one that depends, and is empty on the other.
   */
  domandaSkValColl?: { idDomandaColl: number; valore: number | string | null } | null
  /** The highest score of the test, told with its first question. */
  punteggioMassimo?: number | null
  /** Of a saved test: the chosen answer, and where it is kept. */
  idRisposta?: number | string | null
  idTest?: number | null
  idTestRisposta?: number | null
}

/** The answer to a question that is not to be asked. */
export const NON_DOVUTA = '-1'

type Nome = `domanda${number}`
export const nomeDi = ({ id }: Pick<Quesito, 'id'>): Nome => `domanda${id}`

export const domandaDi = (quesito: Quesito, risposta: () => unknown): Domanda<Nome> => ({
  name: nomeDi(quesito),
  label: quesito.descrizione,
  // Nobody is asked to fill in what another answer has ruled out.
  get facoltativa() {
    return risposta() === NON_DOVUTA
  },
  itemsCfg: inRighe(quesito.risposte).map(({ id, descrizione, punteggio }) => ({
    html: String(punteggio ?? 0),
    zelInputValue: id,
    punti: Number(punteggio ?? 0),
    label: descrizione,
  })),
})

export const test = { id: numero, note: testo, scadenza: valore }
/** What a test holds besides its note are the answers, each under the name of its question. */
export type Test = RecordDi<typeof test> & Partial<Record<Nome, string | number | null>>

/** The answers that a saved test was given. */
export const risposteDi = (quesiti: readonly Quesito[]) =>
  Object.fromEntries(
    quesiti.map((quesito) => {
      const { idRisposta, idTest, domandaSkValColl } = quesito
      const nonDovuta = idRisposta ? uguali(idRisposta, NON_DOVUTA) : idTest && domandaSkValColl?.valore
      return [nomeDi(quesito), nonDovuta ? NON_DOVUTA : idRisposta || null]
    }),
  )
