import { leggiData, testoData } from '@/data/date'
import type { Campi } from './registrazioni'

/** What a thing is known by and what it is about: no system loses that. */
const SEMPRE = /^(id|cod|tipo|vz)/
/** Until when something lasted. */
const FINE = /fine|rimozione|^al$/i

function anniDopo(valore: unknown, anni: number) {
  const data = leggiData(valore)
  if (!data) return valore
  data.setFullYear(data.getFullYear() + anni)
  return testoData(data).slice(0, String(valore).length)
}

/** What became of a field on the way: each registration has gone through one of these. */
const MANIERE: readonly ((valore: unknown, nome: string, chiesto: boolean) => unknown)[] = [
  // Much of what is asked today was not asked.
  (valore, _, chiesto) => (chiesto ? valore : null),
  // Numbers were texts.
  (valore) => (typeof valore === 'number' ? String(valore) : valore),
  // What happened long ago was told too, and an end that is still to come.
  (valore, nome) => anniDopo(valore, FINE.test(nome) ? 1 : nome === 'data' ? -20 : -53),
  // The answers to choose from were others.
  (valore) => (typeof valore === 'string' ? valore.replace(/^;\d+;/, ';97;$&') : valore),
]

/** A registration as it comes out of the conversion, which treats one in this way, and the next one in another. */
export function converti(registrazione: Campi, quale: number, serve: (nome: string) => boolean): Campi {
  const maniera = quale % MANIERE.length
  const campi = Object.entries(registrazione).map(([nome, valore], posto) => [
    nome,
    SEMPRE.test(nome) ? valore : MANIERE[maniera]!(valore, nome, posto % 2 === 0 || serve(nome)),
  ])
  // What lacks something says so.
  return { ...Object.fromEntries(campi), ...(maniera === 0 && { schedaConvertita: 'T' }) }
}

/** An answer as it is sent: of every other one that was converted, what is null is not even mentioned. */
export const senzaNulli = (dati: unknown, convertiti: ReadonlySet<number>) =>
  JSON.parse(
    JSON.stringify(dati, (_, valore) => {
      const id = Number(valore?.idRicovero ?? valore?.id)
      if (!convertiti.has(id) || id % 2) return valore
      return Object.fromEntries(Object.entries(valore).filter(([, suo]) => suo !== null))
    }),
  ) as unknown
