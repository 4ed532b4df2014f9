import { creaData, FormattaData } from '@/std/date'

/** How a date or a time is typed, and how text and value are converted to each other. */
export interface Scrittura<V> {
  esempio: string
  segno: string
  /** The highest first digit of day and month, or of the hour: a day that begins with 4 can only be the 4th. */
  prime: readonly number[]
  testo: (valore: V) => string
  /** Undefined if the text isn't a complete and valid value. */
  leggi: (testo: string) => V | undefined
}

export const GIORNO: Scrittura<Date> = {
  esempio: 'gg/mm/aaaa',
  segno: '/',
  prime: [3, 1],
  testo: (data) => FormattaData(data),
  leggi(testo) {
    const [giorno, mese, anno] = testo.split('/').map(Number)
    const data = creaData(giorno!, mese!, anno!)
    // 31/02 would be a day in March. A year before 1800, or with five digits, is a typing error.
    return FormattaData(data) === testo && anno! >= 1800 && anno! <= 9999 ? data : undefined
  },
}

export const ORARIO: Scrittura<string> = {
  esempio: 'oo:mm',
  segno: ':',
  prime: [2],
  testo: (ora) => ora.slice(0, 5),
  leggi: (testo) => (/^([01]\d|2[0-3]):[0-5]\d$/.test(testo) ? testo : undefined),
}

/** Adds the separators to the typed text: 0512, 5.12. and 5/12/ all become 05/12/. */
export function conSegni(testo: string, { segno, prime }: Pick<Scrittura<unknown>, 'segno' | 'prime'>) {
  const complete: string[] = []
  let parte = ''
  for (const carattere of testo) {
    const cifra = /\d/.test(carattere)
    const prima = prime[complete.length]
    // The last part, a year or the minutes, stays as typed.
    if (cifra || (parte && prima === undefined)) parte += carattere
    if (!parte || prima === undefined) continue
    if (parte.length === 2 || !cifra || Number(parte) > prima) {
      complete.push(parte.padStart(2, '0'))
      parte = ''
    }
  }
  return [...complete, parte].join(segno)
}

/**
 * Adds the century to the year of a date such as 05/03/26, so that the year is `ultimo` at the latest. 19 and 20 are left as they
 * are: they may be the start of a full year.
 */
export function conSecolo(testo: string, ultimo: number) {
  const anno = /\/(?!19|20)(\d\d)$/.exec(testo)?.[1]
  return anno ? `${testo.slice(0, -2)}${ultimo - ((ultimo - Number(anno)) % 100)}` : testo
}
