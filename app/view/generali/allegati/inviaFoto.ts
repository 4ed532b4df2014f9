import { chiama, Rifiuto, ZelRootServer } from '@/data/http'
import type { Ospite } from '@/data/ZEL'
import { FormattaData } from '@/std/date'
import { adesso } from '@/std/oggi'
import { idOperatore } from '@/std/operatore'

/** Which registration a picture goes to, and as what. */
export interface DestinazioneFoto {
  idTestata: number
  tipo: string
  descrizione: string | null
}

/** Sends a picture of a resident to be kept with a registration, and gives the server's message. */
export async function inviaFoto(base64: string, ospite: Ospite, destinazione: DestinazioneFoto) {
  const corpo = {
    id: '-9999',
    compilatore: idOperatore(),
    idRicovero: ospite.idRicovero,
    nomeFile: `${ospite.nominativo}_${FormattaData(adesso(), 'd-m-Y_H-i')}.jpeg`,
    ...destinazione,
    base64,
  }
  const { success, message } = await chiama(`${ZelRootServer}/zel/qim/vz/ws/allegati/upload64`, { corpo })
  if (!success) throw new Rifiuto(message)
  return message
}
