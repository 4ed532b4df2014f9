import type { DeepReadonly } from 'vue'
import { leggiData } from '@/data/date'
import { globals } from '@/data/globals'
import { codifica, leggi, SenzaRisposta, ZelRootServer, type Opzioni, type Parametri } from '@/data/http'
import { regolaOrologio, suOraIncerta } from './oggi'

async function leggiOra(opzioni?: Opzioni): Promise<Date> {
  const data = leggiData(await leggi(`${ZelRootServer}/zel/gen/config/serverDateTime`, undefined, opzioni))
  if (!data) throw new SenzaRisposta('The server time is not a date')
  regolaOrologio(data)
  return data
}

/** The server's clock, by which every registration is dated. */
export const getServerTime = () => leggiOra()

/** The same without the session: a device that wakes up must not renew that, let alone end it. */
export const ritrovaOra = () => leggiOra({ token: '' })
suOraIncerta(ritrovaOra)

function congela(valore: unknown) {
  if (typeof valore === 'object' && valore !== null) Object.values(Object.freeze(valore)).forEach(congela)
  return valore
}

const letture = new Map<string, Promise<unknown>>()

/**
 * Reads what stays the same for the whole session, such as a choice list: once a server, however many ask, even at the same
 * time.
 * All of them get the same object, which nobody can change. A read that failed is made again.
 */
export function leggiCondivisa<T>(indirizzo: string, parametri?: Parametri): Promise<DeepReadonly<T>> {
  const chiave = `${globals.PathWebService}${indirizzo}?${codifica(parametri).toString()}`
  let lettura = letture.get(chiave) as Promise<DeepReadonly<T>> | undefined
  if (!lettura) {
    lettura = leggi(indirizzo, parametri).then(congela) as Promise<DeepReadonly<T>>
    lettura.catch(() => letture.delete(chiave))
    letture.set(chiave, lettura)
  }
  return lettura
}
