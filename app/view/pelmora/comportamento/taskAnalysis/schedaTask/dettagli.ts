import type { ModelloSalvato } from '@/view/zel-utils/schedaAree/ControllerSchedaAree'
import { SEPARATORE, type ValoreArea } from '@/view/zel-utils/schedaAree/valori'

/** A saved answer: its value and its note stand apart. */
export interface Dettaglio {
  id: number | string
  idArea?: number | null
  idDomanda: number
  tipo?: number
  valore: ValoreArea
  note: string | null
  idRisposta?: number | null
  descrizioneRisposta?: string | null
}

/** Saved answers by the area that they belong to. */
export function inAree(dettagli: readonly Dettaglio[]): ModelloSalvato[] {
  const aree = new Map<number, ModelloSalvato>()
  for (const { id, idArea, idDomanda, tipo, valore, note } of dettagli) {
    if (!idArea) continue
    if (!aree.has(idArea)) aree.set(idArea, { id: '-9999', idVzImpModelli: idArea, lstDomande: [] })
    const intero = note ? `${valore ?? ''}${SEPARATORE}${note}` : valore
    aree.get(idArea)!.lstDomande.push({ id, idVzImpDomande: idDomanda, tipo, valore: intero })
  }
  return [...aree.values()]
}

/**
 * One value and one note an answer. Where there is more to say, such as a note for each of several answers, the value travels
 * whole: it is read back as it was.
 */
export function inDettagli(modelli: readonly ModelloSalvato[]): Dettaglio[] {
  return modelli.flatMap(({ lstDomande }) =>
    lstDomande.map(({ id, idVzImpDomande: idDomanda, valore }) => {
      const [primo, note, resto = ';', ...altri] = String(valore ?? '').split(SEPARATORE)
      const intero = note === undefined || !primo || resto !== ';' || altri.length > 0
      return { id, idDomanda, ...(intero ? { valore, note: null } : { valore: primo, note: note || null }) }
    }),
  )
}

/**
 * How often each answer was chosen, in the order in which they first were. Each question has answers of its own: those that
 * read the same are the same.
 */
export function conta(dettagli: readonly Dettaglio[]): Map<string, number> {
  const volte = new Map<string, number>()
  for (const { idRisposta, descrizioneRisposta } of dettagli) {
    const risposta = descrizioneRisposta ?? ''
    if (idRisposta) volte.set(risposta, (volte.get(risposta) ?? 0) + 1)
  }
  return volte
}
