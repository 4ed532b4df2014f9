/** What a numeric keypad has on its display: the digits as typed, with a comma, and nothing for the zero it begins with. */
const CIFRE = 5
const DECIMALI = 2

/** What a key makes of the text; null when it refuses. */
export function premi(testo: string, tasto: string): string | null {
  if (tasto === 'cancella') return testo ? testo.slice(0, -1) : null
  const [interi = '', decimali] = testo.split(',')
  if (tasto === ',') return decimali === undefined ? `${testo},` : null
  if (decimali !== undefined) return decimali.length < DECIMALI ? testo + tasto : null
  return interi.length < CIFRE && (interi || tasto !== '0') ? testo + tasto : null
}

export const numeroDi = (testo: string) => Number(`0${testo}`.replace(',', '.'))

/** A value on the display, with all its decimals. */
export const testoDi = (valore: number | null | undefined) => (valore ? String(valore).replace('.', ',').replace(/^0/, '') : '')

/** The display: digits in thousands, the smaller the more there are, the typed decimals, and the zeros that still stand for some. */
export function mostra(testo: string) {
  const [interi = '', decimali] = testo.split(',')
  return {
    interi: (interi || '0').replace(/\B(?=(\d{3})+$)/g, '.'),
    /** In pixels, where letters have their usual size. */
    corpo: interi.length < 3 ? 50 : 49 - interi.length,
    decimali,
    zeri: decimali === undefined ? '' : '0'.repeat(Math.max(0, DECIMALI - decimali.length)),
  }
}
