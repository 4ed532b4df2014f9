import type { DeepReadonly } from 'vue'
import { ZelRootServer } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { leggiCondivisa } from '@/std/servizi'

/** The profile's settings of a screen, from the service that holds them; a profile that was never set up has none. */
export async function qimCaricaImpoVideata<T>(servizio: string): Promise<DeepReadonly<T> | undefined> {
  const { idProfiloQim } = ZEL.parametriGenerali
  const [impostazioni] = await leggiCondivisa<T>(`${ZelRootServer}${servizio}`, { idProfilo: idProfiloQim })
  return impostazioni
}

interface Dettaglio {
  nomeCampo: string
  valore: boolean | 'T' | 'F' | null
}

/** The groups of a form that the profile's settings show; `tipo` is the kind of form. */
export async function gruppiVisibili(servizio: string, tipo: number): Promise<ReadonlySet<string>> {
  const impostazioni = await qimCaricaImpoVideata<{ id: number }>(servizio)
  if (!impostazioni) return new Set()
  const dettagli = await leggiCondivisa<Dettaglio>(`${ZelRootServer}/zel/qim/vz/ws/impostazionidettaglio/getbyimpostazioni`, {
    tipo,
    idImpostazioni: impostazioni.id,
  })
  return new Set(dettagli.filter(({ valore }) => valore && valore !== 'F').map(({ nomeCampo }) => nomeCampo))
}
