import { ZEL } from '@/data/ZEL'
import { creaData } from './date'

/** Whether the server's record module is of that day or a later one; nothing when it has not said how old it is. */
export function serverDal(data: Date): boolean | undefined {
  const [giorno, mese, anno] = (ZEL.parametriGenerali.wsDateVersion ?? '').split('/').map(Number)
  return anno ? creaData(giorno!, mese!, anno) >= data : undefined
}
