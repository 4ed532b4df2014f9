/** Texts side by side, or what there is of them: a server leaves out what it doesn't know. */
export const accosta = (fra: string, ...parti: unknown[]) => parti.filter((parte) => parte || parte === 0).join(fra)

/** Sorts texts as a dictionary does, those that are missing first. */
export const alfabetico = (a: string | null | undefined, b: string | null | undefined) => (a ?? '').localeCompare(b ?? '', 'it')

/** Stands where a server leaves out the name of something: a row without one reads like a part of the row above. */
export const SENZA_DESCRIZIONE = 'Senza descrizione'
