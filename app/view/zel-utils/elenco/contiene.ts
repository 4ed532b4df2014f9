/** More entries than are seen at a glance: among so many there is a search. */
export const MOLTE = 10

/** Whether a text holds what is looked for, wherever and in whatever case; nothing looked for is in every text. */
export const contiene = (testo: string | null | undefined, cercato: string) =>
  (testo ?? '').toUpperCase().includes(cercato.trim().toUpperCase())
