import type { Permesso } from '@/data/ZEL'
import { qimGetBlocchi, qimGetWarningHours } from '@/std/blocchi'
import { letterale } from '@/std/markup'
import { traduci } from '@/std/traduci'
import type { RecordTestata } from './Testata'

const grassetto = (testo: string) => testo && `<b>${testo}</b>`
const righe = (...parti: (string | undefined)[]) => parti.filter(Boolean).join('<br>')

/** Icon and explanation of a registration's lock. An annulled one isn't explained here: `Annullo` always shows why. */
export function statoBlocco(testata: Pick<RecordTestata, 'tipoBlocco'> | null, permesso: Permesso) {
  const blocco = testata && qimGetBlocchi(testata.tipoBlocco)
  const ore = testata && qimGetWarningHours(testata.tipoBlocco)
  const avviso = ore ? grassetto(letterale(ore.extra)) : ''
  const extra = letterale(blocco?.extra)

  if (permesso === 'S' && blocco?.tipo === 'SOME')
    return {
      icona: 'lucchettoAperto',
      testo: righe(`${grassetto(traduci('VZ_TESTATA_MULTICOMPILATORE'))}:`, extra, avviso),
    } as const
  if (testata && blocco?.tipo !== 'DEL' && (permesso !== 'S' || blocco?.tipo !== 'WR')) {
    const perche = permesso === 'S' ? extra : grassetto(traduci('VZ_PERMESSI_DI_SOLA_LETTURA'))
    return {
      icona: 'lucchetto',
      testo: righe(`${grassetto(traduci('IMPOSSIBILE_MODIFICA_DATI'))}:`, perche, avviso),
    } as const
  }
  return { icona: 'orologio', testo: avviso } as const
}
