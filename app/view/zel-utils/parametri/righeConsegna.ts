import { PARAMETRI, testoParametro, type Misure, type NomeParametro } from './parametri'
import type { RigaConsegna } from './tabellaConsegna'

const POSIZIONI = { Orto: 'ORTOSTATICA', Clino: 'CLINOSTATICA' }
const posizione = (campo: string) => POSIZIONI[/Orto|Clino/.exec(campo)?.[0] as keyof typeof POSIZIONI]

/** What a visit says of these parameters, row by row; one that was not taken has none. */
export async function righeConsegna(
  visita: Misure,
  campi: readonly NomeParametro[],
  fuoriLimite?: (campo: NomeParametro) => boolean,
): Promise<RigaConsegna[]> {
  const righe = await Promise.all(
    campi.map(async (campo) => ({
      nome: PARAMETRI[campo].nome ?? PARAMETRI[campo].label,
      posizione: posizione(campo),
      valore: await testoParametro(campo, visita[campo]),
      unita: PARAMETRI[campo].unita,
      allarme: fuoriLimite?.(campo),
    })),
  )
  return righe.filter(({ valore }) => valore)
}
