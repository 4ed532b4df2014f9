/** Where two answers are equally frequent, the one that comes first here counts. */
const ORDINE = [0, 1, 2, 3, 0.5]

/** The overall rating from the answers: that on memory counts, unless most of the others lie on one side of it. */
export function valutazione(memoria: number, altre: readonly number[]) {
  const lati = [altre.filter((risposta) => risposta > memoria), altre.filter((risposta) => risposta < memoria)]
  const prevalente = lati.find((lato) => lato.length >= 3)
  if (!prevalente) return memoria
  const quante = (valore: number) => prevalente.filter((risposta) => risposta === valore).length
  return ORDINE.reduce((scelto, valore) => (quante(valore) > quante(scelto) ? valore : scelto))
}
