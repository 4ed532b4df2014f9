import { get, json, type Servizio } from './motore'

/** Settings of a profile: read at their address, changed at "update" beside it, each profile for itself. */
export function serviziImpostazioni(indirizzo: string, valori: object | [object]): Record<string, Servizio> {
  const elenco = Array.isArray(valori)
  const base = elenco ? valori[0] : valori
  const profili = new Map<number, object>()
  const leggi = (idProfilo: number) => ({ id: 800_000 + idProfilo, idProfilo, ...base, ...profili.get(idProfilo) })
  return {
    [indirizzo]: get('#idProfilo', ({ idProfilo }) => (elenco ? [leggi(idProfilo)] : leggi(idProfilo))),
    [indirizzo.replace(/[^/]+$/, 'update')]: json(
      `#idProfilo | id ${Object.keys(base).join(' ')}`,
      ({ idProfilo }, { corpo }) => {
        profili.set(idProfilo, { ...profili.get(idProfilo), ...(corpo as object) })
      },
    ),
  }
}
