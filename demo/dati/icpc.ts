/** Pathologies by the International Classification of Primary Care: a letter for the part of the body, and two digits. */
const CATEGORIE = [
  { id: 1, lettera: 'A', desTipo: 'Generale e non specificato' },
  { id: 2, lettera: 'B', desTipo: 'Sangue e organi emopoietici' },
  { id: 3, lettera: 'D', desTipo: 'Apparato digerente' },
  { id: 4, lettera: 'K', desTipo: 'Apparato cardiovascolare' },
  { id: 5, lettera: 'L', desTipo: 'Apparato locomotore' },
  { id: 6, lettera: 'N', desTipo: 'Sistema nervoso' },
  { id: 7, lettera: 'P', desTipo: 'Psichico' },
  { id: 8, lettera: 'R', desTipo: 'Apparato respiratorio' },
  { id: 9, lettera: 'T', desTipo: 'Endocrino, metabolico e nutrizione' },
  { id: 10, lettera: 'U', desTipo: 'Apparato urinario' },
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
  ...CATEGORIE.map(({ id, desTipo }) => ({ id, desTipo })),
  { id: SENZA_CODICE, desTipo: 'Non codificata' },
]
export const MALATTIE_ICPC = [
  ...TESTI.map((descrizione, i) => ({
    id: 1000 + i,
    descrizione,
    idTipo: CATEGORIE.find(({ lettera }) => descrizione.startsWith(lettera))!.id,
  })),
  { id: SENZA_CODICE, descrizione: 'Non codificata', idTipo: SENZA_CODICE },
]
