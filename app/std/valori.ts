/** Yes and no travel as "T" and "F". */
export const getBoolValue = (valore: boolean) => (valore ? 'T' : 'F')

/** The id of something that the server knows; a record not yet saved has none, or -9999. */
export const zelValidId = (id: unknown) => parseInt(String(id), 10) >= 0
