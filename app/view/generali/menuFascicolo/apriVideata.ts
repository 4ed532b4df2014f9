import { ZEL } from '@/data/ZEL'
import { classeDiForm } from '@/std/videate'
import { apriConPermesso } from '@/view/zel-utils/registrazione/apriPagina'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import type { VoceVideata } from './voci'

/** Opens the record screen of an entry for the selected resident; false when that stays closed. */
export function apriVideata<Bag = object>(
  voce: Omit<VoceVideata, 'id'>,
  ammesse: 'videate' | 'portlet',
  altro?: Partial<BagPagina> & NoInfer<Bag>,
): boolean {
  const classe = classeDiForm(voce.form ?? '')
  return apriConPermesso('pageStd.PageStd', {
    // Any other is as if this client had none of that name.
    percorsoVideata: ZEL.parametriGenerali[ammesse].includes(classe) ? classe : '',
    tipo: 1,
    nomeVideata: voce.descrizione,
    permesso: voce.tipoPermesso ?? 'L',
    codVideata: voce.codVideata ?? undefined,
    ...altro,
  })
}
