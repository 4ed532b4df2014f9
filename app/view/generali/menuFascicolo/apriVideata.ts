import { ZEL } from '@/data/ZEL'
import { apri } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { esisteVideata } from '@/std/schermi'
import { classeDiForm } from '@/std/videate'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import type { VoceVideata } from './voci'

/** Opens the record screen of an entry for the selected resident; false when this client has no such screen. */
export function apriVideata<Bag = object>(
  voce: Omit<VoceVideata, 'id'>,
  ammesse: 'videate' | 'portlet',
  altro?: Partial<BagPagina> & NoInfer<Bag>,
): boolean {
  const percorsoVideata = classeDiForm(voce.form ?? '')
  if (!ZEL.parametriGenerali[ammesse].includes(percorsoVideata) || !esisteVideata(percorsoVideata)) {
    avviso('Videata non gestita')
    return false
  }
  const pagina: BagPagina = {
    percorsoVideata,
    tipo: 1,
    nomeVideata: voce.descrizione,
    permesso: voce.tipoPermesso ?? 'L',
    codVideata: voce.codVideata ?? undefined,
    ...altro,
  }
  apri('Generali.pageStd.PageStd', pagina)
  return true
}
