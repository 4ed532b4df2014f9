/** Yes or no as the server writes it: "T" or "F". */
export const siNoDi = (valore: boolean) => (valore ? 'T' : 'F')

/** The id of what is not saved yet. */
export const NUOVO = -9999

/** The id of something that the server knows; a record not yet saved has none, or -9999. */
export const zelValidId = (id: unknown) => parseInt(String(id), 10) >= 0
