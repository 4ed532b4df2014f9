import { leggi, ZelRootServer } from '@/data/http'
import type { Ospite } from '@/data/ZEL'
import { adesso } from '@/std/oggi'
import type { Registrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'

/** The resident's newest registration, which a new one begins with; nothing when there is none. */
export async function leggiUltima(base: string, { idRicovero }: Ospite): Promise<Registrazione | undefined> {
  const ultima = await leggi<Registrazione[] | Registrazione | null>(`${ZelRootServer}${base}/getlast`, {
    idRicovero,
    dataAl: adesso(),
  })
  return [ultima ?? []].flat()[0]
}
