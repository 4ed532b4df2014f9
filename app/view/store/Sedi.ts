import { ZelRootServer, type Parametri } from '@/data/http'
import { leggiCondivisa } from '@/std/servizi'
import type { Voce } from './Elenchi'

const leggiLuoghi = (quali: string, parametri?: Parametri) =>
  leggiCondivisa<Voce>(`${ZelRootServer}/zel/qim/vz/ws/genOsp/${quali}/search`, parametri)

export const leggiSedi = () => leggiLuoghi('sedi')
export const leggiReparti = (sede?: number) => leggiLuoghi('reparti', { sede })
export const leggiStanze = (sede: number, reparto: number) => leggiLuoghi('stanze', { sede, reparto })
