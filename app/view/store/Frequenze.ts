import { ZelRootServer } from '@/data/http'
import type { Validita } from '@/std/scadenza'
import { leggiCondivisa } from '@/std/servizi'

/** How long a registration stays valid, or how often a dressing is due. */
export interface Frequenza extends Validita {
  id: number
}

export const leggiFrequenze = () =>
  leggiCondivisa<Frequenza>(`${ZelRootServer}/zel/qim/vz/ws/genQim/tgen/frequenze/list`, { altro: 'T' })
