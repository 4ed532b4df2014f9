/** A number as one types it: every decimal after a comma, nothing between thousands. */
export const scriviNumero = (numero: number | null | undefined) => String(numero ?? '').replace('.', ',')

const CON_MIGLIAIA = /^-?[1-9]\d{0,2}(\.\d{3})+$/

/**
 * Reads a number as one types it, with a comma or a point before the decimals. Where there are none, a point stands between
 * thousands; where there may be some, "1.000" could mean either, and is no number.
 */
export function leggiNumero(scritto: string, decimali = 0): number | null {
  const testo = scritto.trim()
  const migliaia = CON_MIGLIAIA.test(testo)
  if (!decimali) return migliaia || /^-?\d+$/.test(testo) ? Number(testo.replaceAll('.', '')) : null
  return !migliaia && /^-?(\d+[.,]?\d*|[.,]\d+)$/.test(testo) ? Number(testo.replace(',', '.')) : null
}
