import { ZEL } from '@/data/ZEL'
import { unoAllaVolta } from '@/std/ordine'
import { salvaRecord } from '@/std/salvataggio'
import { SERVIZIO } from '@/view/pelmora/diari/DescrFrequentiController'
import type { PerDiario } from '@/view/pelmora/diari/descrizioni'
import { ControllerModulo } from '@/view/zel-utils/componenti/all/ControllerModulo'

/** A new sentence, for diaries such as the one that is being written. */
export class DescrFrequentiInsertController extends ControllerModulo<{ testo: string | null }, PerDiario> {
  override init() {
    this.riempi({ testo: null })
  }

  /** True once it is saved; otherwise it stays as typed, and the user knows why. */
  salva = unoAllaVolta(async () => {
    const { area, campo } = this.zelConfig
    const descrizione = { ...this.record, codiceArea: area, codiceCampo: campo, idProfilo: ZEL.parametriGenerali.idProfiloQim }
    return Boolean(await salvaRecord(`${SERVIZIO}/new`, descrizione, { messaggi: false }))
  })
}
