import { inRighe, type Righe } from '@/data/http'
import { numero, siNo, spunta, testo, type Campo, type RecordDi } from '@/data/RecordStore'

/** The area of the answer catalogue with this screen's questions. */
export const AREA = 5

/** Somebody who was there. What else the server keeps of a person goes back to it as it came. */
export interface Persona {
  /** Surname and name. */
  nome: string
  /** What they are to the resident: staff of some kind, or a relative. */
  qualifica: string
  /** "T" for staff. */
  operatore: unknown
  [campo: string]: unknown
}

const persone: Campo<Persona[]> = (elenco) => inRighe((elenco || null) as Righe<Persona>).map((persona) => ({ ...persona }))

export const caduta = {
  id: numero,
  descrizioneCaduta: testo,
  luogoCaduta: numero,
  codSede: numero,
  codReparto: numero,
  codStanza: numero,
  conseguenze: numero,
  conseguenzeCaduta: testo,
  attivitaSvolta: numero,
  ausili: numero,
  ausiliAltro: testo,
  contenzione: siNo,
  contenzioneTipo: testo,
  apparecchioAcustico: spunta,
  apparecchioAcusticoInUso: siNo,
  occhiali: spunta,
  occhialiInUso: siNo,
  altraProtesi: spunta,
  altraProtesiInUso: siNo,
  altraProtesiDescr: testo,
  deambulante: siNo,
  illuminazione: testo,
  tipoPavimento: testo,
  ostacoli: siNo,
  ostacoliTipo: siNo,
  fattoreAmbientaleAltro: spunta,
  fattoreAmbientaleAltroDescr: testo,
  calzatura: numero,
  calzaturaAllacciata: siNo,
  presenzaTestimoni: siNo,
  testimoni: persone,
  patologiaAcuta: siNo,
  demenza: siNo,
  sedazione: siNo,
  cadutePrecedenti: siNo,
  cadutePrecedentiQuando: testo,
  farmaciAssunti: testo,
  provv: testo,
  provvedimenti: testo,
  prontoSoccorso: siNo,
  operatori: persone,
}

/** What is recorded besides of any other adverse event. */
export const eventoAvverso = {
  tipologiaEvento: numero,
  modalitaCaduta: numero,
  sesso: testo,
  autoreSegn: testo,
  frequenza: testo,
  gravita: testo,
  rilevabilita: testo,
  descAnte: testo,
}
export type Caduta = RecordDi<typeof caduta & typeof eventoAvverso>

interface Regola {
  /** The field whose answer brings up this one, unless that answer is "no". */
  con: keyof Caduta
  /** The field is sent only once it has been asked for. */
  seChiesto?: true
  /** The field begins with "yes", and is emptied at once when it is no longer asked for. */
  inUso?: true
  /** What was written stays, also in what is saved: it is there again when the answer that hides it was a mistake. */
  resta?: true
}
const inUso = (con: keyof Caduta): Regola => ({ con, seChiesto: true, inUso: true })

/** The fields that one answer brings up. */
export const REGOLE = {
  contenzioneTipo: { con: 'contenzione', resta: true },
  apparecchioAcusticoInUso: inUso('apparecchioAcustico'),
  occhialiInUso: inUso('occhiali'),
  altraProtesiInUso: inUso('altraProtesi'),
  altraProtesiDescr: { con: 'altraProtesi', resta: true },
  ostacoliTipo: { con: 'ostacoli', seChiesto: true, resta: true },
  fattoreAmbientaleAltroDescr: { con: 'fattoreAmbientaleAltro', seChiesto: true, resta: true },
  calzaturaAllacciata: { con: 'calzatura' },
  testimoni: { con: 'presenzaTestimoni', resta: true },
} satisfies Partial<Record<keyof Caduta, Regola>>
export type Dipendente = keyof typeof REGOLE
export const DIPENDENTI = Object.entries(REGOLE) as [Dipendente, Regola][]

/** Whether the answers so far ask for a field. */
export const chiesto = (record: Caduta, campo: Dipendente) => ![null, 'F'].includes(record[REGOLE[campo].con] as string | null)
