/** Yes and no travel as "T" and "F". */
export const getBoolValue = (valore: boolean) => (valore ? 'T' : 'F')

type ConTesti<T> = { [K in keyof T]: T[K] extends boolean ? 'T' | 'F' : T[K] }

/** The same values with every yes and no as the server writes it. */
export const convertiBool = <T extends object>(valori: T) =>
  Object.fromEntries(
    Object.entries(valori).map(([nome, valore]) => [nome, typeof valore === 'boolean' ? getBoolValue(valore) : valore]),
  ) as ConTesti<T>

/** The id of something that the server knows; a record not yet saved has none, or -9999. */
export const zelValidId = (id: unknown) => parseInt(String(id), 10) >= 0
