import { ZelRootServer } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { leggiCondivisa } from '@/std/servizi'
import { codiceRisposta, type Risposta } from '@/view/store/Risposte'

const elenco = (servizio: string, sid: string, parametri: () => object) => async () => {
  const risposte = await leggiCondivisa<Risposta[] | null>(`${ZelRootServer}/zel/qim/vz/ws/${servizio}`, { sid, ...parametri() })
  return (risposte ?? []).map((risposta) => ({
    codice: codiceRisposta(risposta),
    valore: risposta.label ?? risposta.descrizione ?? '',
  }))
}
const profilo = () => ({ idProfilo: ZEL.parametriGenerali.idProfiloQim })

export const leggiRespiro = elenco('risposte/get', 'respiro', profilo)
export const leggiAlvo = elenco('risposte/get', 'alvo', profilo)
export const leggiAlimentazione = elenco('ce/pelmora/kv', 'vzalim', () => ({}))
