/** Height of a line of text. */
export const RIGA = 15
/** From a point to its text. */
const SCARTO = 9

/** A text at a point of a chart, which it stands under, or over a bar. */
export interface Scritta {
  x: number
  y: number
  larghezza: number
  righe: number
  /** It calls attention: it chooses its place before the others, and may stand on the other side of its point. */
  allarme?: boolean
}

/**
 * Where each text begins, so that none covers another one. Nothing for those without room, which the table under the chart
 * tells.
 */
export function disponiScritte(scritte: readonly Scritta[], verso: 'sotto' | 'sopra', fondo = Infinity): (number | null)[] {
  const messe: { x: number; mezza: number; da: number; a: number }[] = []
  const cime = scritte.map((): number | null => null)
  const quelle = (allarme: boolean) => [...scritte.keys()].filter((i) => Boolean(scritte[i]!.allarme) === allarme)
  for (const i of [...quelle(true), ...quelle(false)]) {
    const { x, y, larghezza, righe, allarme } = scritte[i]!
    const mezza = larghezza / 2 + 2
    const altezza = righe * RIGA
    const posti = verso === 'sopra' ? [y - 2 - altezza] : [y + SCARTO]
    if (allarme && verso === 'sotto') posti.push(y - SCARTO - altezza)
    const cima = posti.find(
      (da) =>
        da + altezza <= fondo &&
        messe.every((altra) => Math.abs(altra.x - x) >= altra.mezza + mezza || da >= altra.a || da + altezza <= altra.da),
    )
    if (cima === undefined) continue
    cime[i] = cima
    messe.push({ x, mezza, da: cima, a: cima + altezza })
  }
  return cime
}
