import { ZelRootServer, type Parametri } from '@/data/http'
import { leggiCondivisa } from '@/std/servizi'

/** An entry of a choice list; `extra` "T" sets it off from the others. */
export interface Luogo {
  codice: number
  valore: string
  extra?: string | null
}

const leggiLuoghi = async (quali: string, parametri?: Parametri) =>
  (await leggiCondivisa<Luogo[] | null>(`${ZelRootServer}/zel/qim/vz/ws/genOsp/${quali}/search`, parametri)) ?? []

export const leggiSedi = () => leggiLuoghi('sedi')
export const leggiReparti = (sede?: number) => leggiLuoghi('reparti', { sede })
export const leggiStanze = (sede: number, reparto: number) => leggiLuoghi('stanze', { sede, reparto })
