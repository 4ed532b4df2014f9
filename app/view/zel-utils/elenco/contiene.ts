/** Whether a text holds what is looked for, wherever and in whatever case; nothing looked for is in every text. */
export const contiene = (testo: string, cercato: string) => testo.toUpperCase().includes(cercato.trim().toUpperCase())
