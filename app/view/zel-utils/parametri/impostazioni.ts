import type { Permesso } from '@/data/ZEL'
import { creaData } from '@/std/date'
import { serverDal } from '@/std/profilo'
import { qimCaricaImpoVideata } from '@/view/store/Impostazioni'
import { leggiPermessoVideata } from '@/view/store/PermessoVideata'

type SiNo = 'T' | 'F' | null

/** What a profile records of a visit. */
export interface ImpostazioniParametri {
  /** The server works out a MEWS score. */
  skMews?: SiNo
  /** Consciousness is alert or altered, with no degrees between. */
  skNews?: SiNo
  visualizzaTestAlcool?: SiNo
  visualizzaTestDroghe?: SiNo
  visualizzaGravidanza?: SiNo
  /** How many days the warnings board goes back. */
  ggPrecedentiWarning?: number | null
}

const delProfilo = <T>(servizio: string) => qimCaricaImpoVideata<T>(`/zel/qim/vz/ws/${servizio}`)

export const leggiImpostazioni = () => delProfilo<ImpostazioniParametri>('parametri/impostazioni/getbyprofilo')

/** From this release on the server keeps the INR and the further parameters. */
const PRIMA_VERSIONE = creaData(2, 12, 2020)

/**
 * Which of them this server and profile keep. The further ones belong to the COVID protocol of the profile; `taciuto` is what holds
 * for these where the server says nothing.
 */
export async function leggiTenuti(taciuto = false) {
  const aggiornato = await serverDal(PRIMA_VERSIONE)
  const inr = aggiornato !== false
  if (!(aggiornato ?? taciuto)) return { inr, ulterioriParametri: false }
  const protocollo = await delProfilo<{ abilita: SiNo }>('protocovid/impostazioni/getbyidprofilo')
  return { inr, ulterioriParametri: protocollo ? protocollo.abilita === 'T' : taciuto }
}

/** Vital and clinical parameters have a permission each. */
export type Lato = 'V' | 'C'

const VIDEATE: Record<Lato, string> = { V: 'Parametri Vitali', C: 'Parametri Clinici' }

/** What is not granted may still be looked at. */
export const leggiPermesso = async (lato: Lato): Promise<Permesso> => (await leggiPermessoVideata(VIDEATE[lato])) ?? 'L'
