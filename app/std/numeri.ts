/** Writes a number with "." between thousands and "," before the decimals, as many of them as asked. */
export const FormattaNumero = (numero: number, decimali?: number) =>
  new Intl.NumberFormat('it-IT', {
    useGrouping: 'always',
    minimumFractionDigits: decimali,
    maximumFractionDigits: decimali,
  }).format(numero)
