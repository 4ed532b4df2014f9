type Valori = Record<string, unknown>

const vuoto = (valore: unknown) => valore === '' || valore === null || valore === undefined

const secondo = (data: Date) => Math.floor(data.getTime() / 1000)

/** Lists and rows are compared by what they hold; files and the like only by being the same one. */
const composto = (valore: unknown): valore is Valori =>
  Array.isArray(valore) || Object.getPrototypeOf(valore) === Object.prototype

function diversi(a: unknown, b: unknown): boolean {
  if (vuoto(a) || vuoto(b)) return vuoto(a) !== vuoto(b)
  // eslint-disable-next-line eqeqeq -- the same number comes now as a number, now as a text
  if (a == b) return false
  if (a instanceof Date && b instanceof Date) return secondo(a) !== secondo(b)
  return !composto(a) || !composto(b) || Object.keys({ ...a, ...b }).some((nome) => diversi(a[nome], b[nome]))
}

/**
 * Whether a record has moved from its snapshot. Empty is empty however it is written, dates count to the second, and fields
 * that the snapshot lacks are not compared.
 */
export function objNotEquals(originale: object | null | undefined, attuale: object): boolean {
  for (const nome in originale) if (diversi((originale as Valori)[nome], (attuale as Valori)[nome])) return true
  return false
}

/** A copy of a record, as deep as it is compared. */
export function clona<T>(valore: T): T {
  if (Array.isArray(valore)) return valore.map(clona) as T
  if (vuoto(valore) || !composto(valore)) return valore
  return Object.fromEntries(Object.entries(valore).map(([nome, v]) => [nome, clona(v)])) as T
}
