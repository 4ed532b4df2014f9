import { ZEL, type Permesso } from '@/data/ZEL'
import { classeDiForm } from '@/std/videate'
import { apriVideata } from '@/view/generali/menuFascicolo/apriVideata'

/** A record screen as the agenda's service names it. */
export interface VideataAgenda {
  nomeForm: string
  titoloVideata: string
  tipoPermesso: Permesso
  idModuloPrg: number | string
  codVideata: string
}

/**
 * Opens a record screen for the selected resident over whatever is open; false when this client has no such screen.
 * `callBackOnBack` runs when the user comes back from it.
 */
export function openLevel(videata: VideataAgenda, callBackOnBack?: () => void): boolean {
  const { nomeForm, titoloVideata: descrizione, tipoPermesso, idModuloPrg, codVideata } = videata
  const ammesse = ZEL.parametriGenerali.portlet.includes(classeDiForm(nomeForm)) ? 'portlet' : 'videate'
  return apriVideata({ form: nomeForm, descrizione, tipoPermesso, codVideata }, ammesse, { idModuloPrg, callBackOnBack })
}
