import { inRighe, leggi, ZelRootServer } from '@/data/http'

/** What was planned of an activity: it is proposed for the recording. */
export interface Pianificazione {
  /** HTML */
  note: string | null
  operatori: number | null
  tempo: number | null
  proprieta: { codProprieta: number }[] | null
  /** "12;30;" */
  inCaricoA: string | null
  /** Of a dressing, the plan of the lesion's dressings. */
  idRiferimento: number | null
}

export interface StatoLesione {
  localizzazione: string | null
  stadiazione: string | null
}

export interface ProdottoMedicazione {
  medicazione: { descrFarmacoFormatted: string }
}

const WS = `${ZelRootServer}/zel/qim/vz/ws`

export const leggiPianificazione = async (id: number | null) =>
  inRighe(await leggi<Pianificazione[] | null>(`${WS}/attivita/pianifica/get`, { id }))[0]

export const leggiStatoLesione = async (idMedTe: number) =>
  inRighe(await leggi<StatoLesione[] | null>(`${WS}/medicazioni/infolesione`, { idMedTe }))[0]

export const leggiProdotti = async (idPianificazione: number | null) =>
  inRighe(
    await leggi<ProdottoMedicazione[] | null>(`${WS}/attivita/pianifica/medicazioni/listprodotti`, {
      idPianificazione,
      onlyPlan: true,
    }),
  )
