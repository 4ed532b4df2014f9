import { leggi, ZelRootServer } from '@/data/http'

const WS = `${ZelRootServer}/zel/qim/vz/ws`
export const SERVIZIO = `${WS}/anamnesi/sociale/familiari`

/** Somebody of the resident's household. */
export interface Familiare {
  id: number
  nominativo: string | null
  grado: string | null
  domicilio: string | null
  telefono: string | null
}
export type DatiFamiliare = Omit<Familiare, 'id'>

export const leggiFamiliari = (idRicovero: number) => leggi<Familiare[] | null>(`${SERVIZIO}/list`, { idRicovero })

/** Whom the resident refers to; the server tells all of a person in one text. */
export async function leggiRiferimenti(idRicovero: number): Promise<DatiFamiliare[]> {
  const persone = await leggi<{ valore: string }[] | null>(`${WS}/anagrafica/personariferimento/cbox`, { idRicovero })
  return (persone ?? []).map(({ valore }) => {
    const [nominativo, grado, domicilio, telefono] = valore.split('|').map((parte) => parte.trim() || null)
    return { nominativo: nominativo ?? null, grado: grado ?? null, domicilio: domicilio ?? null, telefono: telefono ?? null }
  })
}
