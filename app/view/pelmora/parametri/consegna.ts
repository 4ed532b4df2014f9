import type { Permesso } from '@/data/ZEL'
import type { Lato } from '@/view/zel-utils/parametri/impostazioni'
import { PARAMETRI, testoParametro, type Misure, type NomeParametro } from '@/view/zel-utils/parametri/parametri'
import { tabellaConsegna } from '@/view/zel-utils/parametri/tabellaConsegna'
import { campiInVista } from './schede'

/** What a handover may tell of a visit: the options that its editor shows, by name. */
export interface OpzioniConsegna {
  parametri?: boolean
  noteCheck?: boolean
}

const POSIZIONI = { Orto: 'ORTOSTATICA', Clino: 'CLINOSTATICA' }
const posizione = (campo: string) => POSIZIONI[/Orto|Clino/.exec(campo)?.[0] as keyof typeof POSIZIONI]

/** The text of a handover about a visit, of which nobody hands over more than he may see. */
export async function testoConsegna(
  visita: Misure & { note: string | null },
  permessi: Record<Lato, Permesso>,
  fuoriLimite: (campo: NomeParametro) => boolean,
  { parametri, noteCheck }: OpzioniConsegna,
) {
  const inVista = new Set(parametri ? campiInVista(permessi) : [])
  const campi = (Object.keys(PARAMETRI) as NomeParametro[]).filter((campo) => inVista.has(campo) && PARAMETRI[campo].nome)
  const righe = await Promise.all(
    campi.map(async (campo) => ({
      nome: PARAMETRI[campo].nome!,
      posizione: posizione(campo),
      valore: await testoParametro(campo, visita[campo]),
      unita: PARAMETRI[campo].unita,
      allarme: fuoriLimite(campo),
    })),
  )
  return tabellaConsegna(
    righe.filter(({ valore }) => valore),
    noteCheck ? visita.note : undefined,
  )
}
