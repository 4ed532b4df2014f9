const SEDI_REPARTI: [sede: string, reparti: [nome: string, stanze: number][], esterna?: 'T'][] = [
  [
    'Villa Bosco Chiaro',
    [
      ['Nucleo Girasole', 12],
      ['Nucleo Glicine', 12],
      ['Nucleo Magnolia', 11],
    ],
  ],
  [
    'Casa La Filanda',
    [
      ['Nucleo Mimosa', 11],
      ['Nucleo Lavanda', 10],
    ],
  ],
  [
    'Corte dei Tigli',
    [
      ['Nucleo Salice', 9],
      ['Nucleo Betulla', 6],
    ],
    'T',
  ],
]

export const SEDI = SEDI_REPARTI.map(([nome, , esterna], i) => ({ codice: i + 1, nome, esterna }))

export const REPARTI = SEDI_REPARTI.flatMap(([, reparti], i) =>
  reparti.map(([nome, stanze], j) => ({ codice: (i + 1) * 100 + j + 1, nome, sede: i + 1, stanze })),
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
