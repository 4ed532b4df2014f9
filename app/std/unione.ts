import { comprende, diversi, quantiValori } from './differenze'
import { formaDi, leggiScelte, scriviScelte } from './scelteMultiple'

type Valori = Record<string, unknown>

/** A value that two people have changed, each in their own way. */
export interface Contesa {
  /** The field of the record that holds it. */
  campo: string
  mio: unknown
  suo: unknown
}

const semplice = (valore: unknown): valore is Valori =>
  valore !== null && typeof valore === 'object' && Object.getPrototypeOf(valore) === Object.prototype

/** Entries are known by their id; those that had none yet when they were sent, by their place. */
const chiave = (voce: unknown, i: number, conId: boolean) =>
  conId ? (semplice(voce) && voce.id != null ? `id ${String(voce.id)}` : `nuova ${i}`) : String(i)
const tutteConId = (lista: readonly unknown[]) => lista.every((voce) => semplice(voce) && Number(voce.id) > 0)

/** What both have added stays, and what either has removed goes. */
function unisciScelte(base: readonly unknown[], mie: readonly unknown[], sue: readonly unknown[]) {
  const in_ = (lista: readonly unknown[], voce: unknown) => lista.some((altra) => !diversi(altra, voce))
  return [
    ...mie.filter((voce) => in_(sue, voce) || !in_(base, voce)),
    ...sue.filter((voce) => !in_(base, voce) && !in_(mie, voce)),
  ]
}

/** Choices that are written as one text; nothing where these texts are none. */
function unisciTesti(testi: readonly unknown[]): string | undefined {
  const scritti = testi.map((testo) => testo ?? '')
  if (!scritti.every((testo) => typeof testo === 'string')) return undefined
  const [base, mie, sue] = scritti.map(leggiScelte)
  const forma = formaDi(scritti)
  return forma && scriviScelte(unisciScelte(base!, mie!, sue!) as string[], forma)
}

function unisciVoci(base: readonly unknown[], mie: readonly unknown[], sue: readonly unknown[], contesa: () => void): unknown[] {
  const conId = tutteConId(base) && tutteConId(sue)
  // Entries without ids can only be told apart by their place, as long as nobody but this user has added or removed any.
  if (!conId && base.length !== sue.length) {
    contesa()
    return [...mie]
  }
  const perChiave = (lista: readonly unknown[]) => new Map(lista.map((voce, i) => [chiave(voce, i, conId), voce]))
  const [prima, loro] = [perChiave(base), perChiave(sue)]
  const unite = [...perChiave(mie)].flatMap(([nome, mia]) => {
    if (!prima.has(nome)) return [mia]
    if (loro.has(nome)) return [unisciValore(prima.get(nome), mia, loro.get(nome), contesa)]
    // Somebody else has removed it: what was written into it meanwhile is not thrown away.
    return diversi(prima.get(nome), mia) ? [mia] : []
  })
  return [...unite, ...[...loro].flatMap(([nome, sua]) => (prima.has(nome) ? [] : [sua]))]
}

function unisciValore(base: unknown, mio: unknown, suo: unknown, contesa: () => void): unknown {
  if (!diversi(base, mio)) return suo
  if (!diversi(base, suo) || !diversi(mio, suo)) return mio
  if (Array.isArray(mio) && Array.isArray(suo)) {
    const prima = Array.isArray(base) ? base : []
    const voci = [...prima, ...mio, ...suo]
    return voci.some(semplice) ? unisciVoci(prima, mio, suo, contesa) : unisciScelte(prima, mio, suo)
  }
  if (semplice(mio) && semplice(suo)) {
    const prima = semplice(base) ? base : {}
    const nomi = Object.keys({ ...suo, ...mio })
    return Object.fromEntries(nomi.map((nome) => [nome, unisciValore(prima[nome], mio[nome], suo[nome], contesa)]))
  }
  const scelte = unisciTesti([base, mio, suo])
  if (scelte !== undefined) return scelte
  contesa()
  return mio
}

/**
 * Brings together what one person has made of a record with what another one has saved of it meanwhile; `base` is the record from
 * which the first one began. What only one of them has changed is taken from that one. Where both have changed the same value, the
 * first one's stays for now, and the field is among the `contese`.
 */
export function unisci<T extends object>(base: T, mio: T, suo: T): { unito: T; contese: Contesa[] } {
  const contese: Contesa[] = []
  const campi = Object.keys({ ...suo, ...mio }) as (keyof T & string)[]
  const uniti = campi.map((campo) => {
    let contesa = false
    const valore = unisciValore(base[campo], mio[campo], suo[campo], () => (contesa = true))
    if (contesa) contese.push({ campo, mio: mio[campo], suo: suo[campo] })
    return [campo, valore]
  })
  return { unito: Object.fromEntries(uniti), contese }
}

/**
 * Whether a record has become what was made of it and sent: the server may add to that, such as the ids of its entries, and others
 * may have changed the rest.
 */
export function arrivata(base: object, inviata: object, sua: object): boolean {
  const [prima, poi] = [base as Valori, sua as Valori]
  const cambiati = Object.entries(inviata).filter(([campo, valore]) => diversi(prima[campo], valore))
  const svuotato = (valore: unknown) => quantiValori(valore) === 0
  return (
    cambiati.length > 0 &&
    cambiati.every(
      ([campo, valore]) =>
        diversi(prima[campo], poi[campo]) && comprende(poi[campo], valore) && svuotato(poi[campo]) === svuotato(valore),
    )
  )
}

/**
 * The answers of one person that leave out a question which the other one has answered meanwhile: what was written there would go
 * without a word. `nonChiesti` tells the fields that the answers of a record leave out.
 */
export function escluse<T extends object>(
  { base, mio, suo }: Record<'base' | 'mio' | 'suo', T>,
  unito: T,
  nonChiesti: (record: T) => readonly (keyof T)[],
): Contesa[] {
  const scritto = (campo: keyof T) => (uno: T) =>
    quantiValori(uno[campo]) > 0 && diversi(base[campo], uno[campo]) && !nonChiesti(uno).includes(campo)
  const perduti = nonChiesti(unito).filter((campo) => [mio, suo].some(scritto(campo)))
  const diInvece = (campo: keyof T) => (diversi(unito[campo], mio[campo]) ? mio : suo)[campo]
  return Object.keys(unito).flatMap((nome) => {
    const campo = nome as keyof T & string
    // What both have changed is decided on anyway.
    const diUno = diversi(mio[campo], suo[campo]) && [mio, suo].some((uno) => !diversi(base[campo], uno[campo]))
    if (!perduti.length || !diUno) return []
    const restano = new Set(nonChiesti({ ...unito, [campo]: diInvece(campo) }))
    return perduti.some((perduto) => !restano.has(perduto)) ? { campo, mio: mio[campo], suo: suo[campo] } : []
  })
}
