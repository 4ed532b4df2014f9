const CASE: { nome: string; esterna?: 'T'; reparti: { nome: string; stanze: number }[] }[] = [
  {
    nome: 'Villa Bosco Chiaro',
    reparti: [
      { nome: 'Nucleo Girasole', stanze: 12 },
      { nome: 'Nucleo Glicine', stanze: 12 },
      { nome: 'Nucleo Magnolia', stanze: 11 },
    ],
  },
  {
    nome: 'Casa La Filanda',
    reparti: [
      { nome: 'Nucleo Mimosa', stanze: 11 },
      { nome: 'Nucleo Lavanda', stanze: 10 },
    ],
  },
  {
    nome: 'Corte dei Tigli',
    esterna: 'T',
    reparti: [
      { nome: 'Nucleo Salice', stanze: 9 },
      { nome: 'Nucleo Betulla', stanze: 6 },
    ],
  },
]

export const SEDI = CASE.map(({ nome, esterna }, i) => ({ codice: i + 1, nome, esterna }))

export const REPARTI = CASE.flatMap(({ reparti }, i) =>
  reparti.map(({ nome, stanze }, j) => ({ codice: (i + 1) * 100 + j + 1, nome, sede: i + 1, stanze })),
)

/** Rooms have two beds each. */
export const STANZE = REPARTI.flatMap((reparto) =>
  Array.from({ length: reparto.stanze }, (_, i) => ({
    codice: reparto.codice * 100 + i + 1,
    numero: String((reparto.codice % 100) * 100 + i + 1),
    reparto: reparto.codice,
    sede: reparto.sede,
  })),
)

const nomeSede = (codice: number) => SEDI.find((s) => s.codice === codice)!.nome

/** The wards of some sites as the login reads them: a line each, codes before the semicolon and names after it. */
export const testoReparti = (sedi: readonly number[]) =>
  REPARTI.filter((r) => sedi.includes(r.sede))
    .map((r) => `${r.sede},${r.codice};${nomeSede(r.sede)},${r.nome}`)
    .join('\n')
