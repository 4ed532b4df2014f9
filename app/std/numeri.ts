/** Writes a number with "." between thousands and "," before the decimals, as many of them as asked. */
export const FormattaNumero = (numero: number, decimali?: number) =>
  new Intl.NumberFormat('it-IT', {
    useGrouping: 'always',
    minimumFractionDigits: decimali,
    maximumFractionDigits: decimali,
  }).format(numero)

/** A number as one types it: every decimal after a comma, nothing between thousands. */
export const scriviNumero = (numero: number | null | undefined) => String(numero ?? '').replace('.', ',')
