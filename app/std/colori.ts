const ESADECIMALE = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i
const RGB = /^rgb\((\d{1,3}), (\d{1,3}), (\d{1,3})\)$/

/** How bright a colour looks, from 0 to 255; null when it is neither "#rrggbb" nor "rgb(r, g, b)". */
export function luminosita(colore: string | null | undefined): number | null {
  const esadecimale = colore?.match(ESADECIMALE)
  const componenti = esadecimale ?? colore?.match(RGB)
  if (!componenti) return null
  const [r, g, b] = componenti.slice(1).map((c) => parseInt(c, esadecimale ? 16 : 10)) as [number, number, number]
  return Math.sqrt(0.299 * r ** 2 + 0.587 * g ** 2 + 0.114 * b ** 2)
}

/** "#rrggbb" with an opacity in per cent; what is no colour gives none, and a style ignores it. */
export function convertHex(colore: string | null | undefined, percentuale: number): string {
  const componenti = colore?.match(ESADECIMALE)?.slice(1) ?? []
  return componenti.length ? `rgba(${componenti.map((c) => parseInt(c, 16)).join(',')},${percentuale / 100})` : ''
}
