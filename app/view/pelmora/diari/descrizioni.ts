/** A ready sentence: of one type of diary and one typology, or of any. */
export interface Descrizione {
  id: number
  codiceArea: string | number | null
  codiceCampo: string | number | null
  testo: string
}

/** What is being written: the type of diary, and its typology once there is one. */
export interface PerDiario {
  area?: string | number
  campo: number | null
}

const vale = (codice: string | number | null, scelto: unknown) => !codice || String(codice) === String(scelto)

export const adatte = (descrizioni: readonly Descrizione[], { area, campo }: PerDiario) =>
  descrizioni.filter(({ codiceArea, codiceCampo }) => vale(codiceArea, area) && vale(codiceCampo, campo))

/** The first line that a diary says already, in whatever case. */
export const giaPresente = (diario: string | null, righe: string) =>
  righe.split('\n').find((riga) => riga && diario?.toUpperCase().includes(riga.toUpperCase()))

/** Sentences begin on a line of their own. */
export const accoda = (diario: string | null, righe: string) => (diario ? diario.replace(/\n?$/, '\n') : '') + righe
