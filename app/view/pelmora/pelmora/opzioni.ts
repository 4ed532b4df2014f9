import { ZelRootServer } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { leggiPerPagina } from '@/std/servizi'
import type { Risposta } from '@/view/store/Risposte'
import { opzione } from '@/view/zel-utils/campi/usaOpzioni'

const elenco = (servizio: string, sid: string, parametri: () => object) => async () => {
  const risposte = await leggiPerPagina<Risposta>(`${ZelRootServer}/zel/qim/vz/ws/${servizio}`, { sid, ...parametri() })
  return risposte.map((risposta) => opzione(risposta, true))
}
const profilo = () => ({ idProfilo: ZEL.parametriGenerali.idProfiloQim })

export const leggiRespiro = elenco('risposte/get', 'respiro', profilo)
export const leggiAlvo = elenco('risposte/get', 'alvo', profilo)
export const leggiAlimentazione = elenco('ce/pelmora/kv', 'vzalim', () => ({}))
