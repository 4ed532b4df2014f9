import { leggiData } from '@/data/date'
import { FormattaData, FormattaOra } from '@/std/date'
import { idOperatore } from '@/std/operatore'
import { traduci } from '@/std/traduci'
import type { EsitoAttivita } from '@/view/zel-utils/attivita/Attivita'
import type { Rilevazione } from '@/view/zel-utils/attivita/Rilevazione'

/** What the list is of: one activity's residents, or one resident's activities. */
export type Modo = 'A' | 'U'

/** A planned recording stays the same one when it is recorded; an unplanned one is known by its id. */
export const chiaveRilevazione = ({ id, codPianificazione, idAttivita, idRicovero, data, dalle }: Rilevazione) =>
  [codPianificazione || `n${id}`, idAttivita, idRicovero, data, dalle].join(' ')

const SENZA_ORARIO = 'Pianificazioni non legate ad orario'

/** The hour that a recording stands under: in the list of an activity, a time that is only a hint doesn't count. */
export const gruppoDi = (modo: Modo) => (riga: Rilevazione) =>
  riga.dalle && (modo === 'U' || riga.noOrario !== 'T') ? FormattaData(riga.dalle, 'H:00') : SENZA_ORARIO

/** First what has no time, then hour by hour; within an hour as the server has them. */
export function perOra(righe: readonly Rilevazione[], modo: Modo): Rilevazione[] {
  const gruppo = gruppoDi(modo)
  const perGruppo = new Map<string, Rilevazione[]>([[SENZA_ORARIO, []]])
  for (const riga of righe) if (!perGruppo.get(gruppo(riga))?.push(riga)) perGruppo.set(gruppo(riga), [riga])
  const [senzaOrario, ...ore] = [...perGruppo].map(([nome, sue]) => ({ nome, sue }))
  return [senzaOrario!, ...ore.sort((a, b) => a.nome.localeCompare(b.nome))].flatMap(({ sue }) => sue)
}

/** "08:00 - 09:00", or nothing. */
export function orarioDi({ dalle, alle, noOrario }: Rilevazione, modo: Modo) {
  if (!dalle || (modo === 'A' && noOrario !== 'F')) return ''
  return [dalle, alle].map((ora) => FormattaData(ora, 'H:i')).join(' - ')
}

/** The day, with the hours of what has them. */
export function quandoDi({ data, dalle, alle, allDay }: Pick<Rilevazione, 'data' | 'dalle' | 'alle' | 'allDay'>) {
  const giorno = FormattaData(data, 'l d F Y')
  if (!dalle || allDay) return giorno
  return `${giorno} - ${traduci('DALLE')} ${FormattaOra(dalle)} ${traduci('ALLE')} ${FormattaOra(alle)}`
}

/** The record of a row that is given an outcome: a copy of all that came with it, without what is only read. */
export function conEsito(riga: Rilevazione, { id, esito }: Pick<EsitoAttivita, 'id' | 'esito'>) {
  const { dataCompilazione, idCollegamento, ...copia } = riga
  return {
    ...copia,
    effettuata: esito,
    esito: id,
    compilatore: idOperatore(),
    data: leggiData(riga.data),
    ...(riga.dalle && { dalle: leggiData(riga.dalle) }),
    ...(riga.alle && { alle: leggiData(riga.alle) }),
    id: null,
  }
}
