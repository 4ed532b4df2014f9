/** Pathologies by the International Classification of Primary Care: a letter for the part of the body, and two digits. */
const CATEGORIE: [id: number, lettere: string, desTipo: string][] = [
  [1, 'A', 'Generale e non specificato'],
  [2, 'B', 'Sangue e organi emopoietici'],
  [3, 'D', 'Apparato digerente'],
  [4, 'K', 'Apparato cardiovascolare'],
  [5, 'L', 'Apparato locomotore'],
  [6, 'N', 'Sistema nervoso'],
  [7, 'P', 'Psichico'],
  [8, 'R', 'Apparato respiratorio'],
  [9, 'T', 'Endocrino, metabolico e nutrizione'],
  [10, 'U', 'Apparato urinario'],
]
const TESTI = [
  'A78 Altre malattie infettive',
  'B82 Anemia',
  'D70 Infezione gastrointestinale',
  'D72 Epatite virale',
  'K77 Scompenso cardiaco',
  'K78 Fibrillazione atriale',
  'K86 Ipertensione senza complicazioni',
  "L89 Artrosi dell'anca",
  'L95 Osteoporosi',
  'N87 Malattia di Parkinson',
  'P06 Disturbi del sonno',
  'P70 Demenza',
  'P76 Depressione',
  'R81 Polmonite',
  'R95 Broncopneumopatia cronica ostruttiva',
  'T86 Ipotiroidismo',
  'T90 Diabete non insulino-dipendente',
  'U71 Cistite e altre infezioni urinarie',
  'U99 Altre malattie urinarie',
]
const SENZA_CODICE = 255

export const CATEGORIE_ICPC = [
  ...CATEGORIE.map(([id, , desTipo]) => ({ id, desTipo })),
  { id: SENZA_CODICE, desTipo: 'Non codificata' },
]
export const MALATTIE_ICPC = [
  ...TESTI.map((descrizione, i) => ({
    id: 1000 + i,
    descrizione,
    idTipo: CATEGORIE.find(([, lettera]) => descrizione.startsWith(lettera))![0],
  })),
  { id: SENZA_CODICE, descrizione: 'Non codificata', idTipo: SENZA_CODICE },
]
