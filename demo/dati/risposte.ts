import { Rifiuto } from '../motore'

/** An answer of the catalogue. Its id and its values differ, so that mixing them up shows. */
export interface Risposta {
  id: number
  codArea: number
  codDomanda: number
  idDomanda: number
  descrizione: string
  label: string | null
  inputValueInt: number | null
  inputValueStr: string | null
  codifica: string | null
  coloreCodifica: string | null
  coloreCodificaS2: string | null
  ordinamento: number
  abilitata: 'T' | 'F'
  dataInizio: string | null
  dataFine: string | null
  /** Where the answer lies on a picture. */
  etichetta?: string
}

/** The answers that every subject gives to the questions of its screens. */
export class Catalogo {
  private readonly domande = new Map<string, Risposta[]>()

  aggiungi(domanda: string, risposte: (string | Partial<Risposta>)[]) {
    if (this.domande.has(domanda)) throw new Error(`Question ${domanda} has its answers already`)
    const [codArea = 0, codDomanda = 0] = domanda.split('/').map(Number)
    const idDomanda = codArea * 1000 + codDomanda
    const completa = (risposta: string | Partial<Risposta>, i: number): Risposta => ({
      id: idDomanda * 100 + 50 + i,
      codArea,
      codDomanda,
      idDomanda,
      descrizione: '',
      label: null,
      inputValueInt: i + 1,
      inputValueStr: null,
      codifica: null,
      coloreCodifica: null,
      coloreCodificaS2: null,
      ordinamento: i + 1,
      abilitata: 'T',
      dataInizio: null,
      dataFine: null,
      ...(typeof risposta === 'string' ? { descrizione: risposta } : risposta),
    })
    this.domande.set(domanda, risposte.map(completa))
  }

  di(codArea: number, codDomanda: number) {
    const risposte = this.domande.get(`${codArea}/${codDomanda}`)
    if (!risposte) throw new Rifiuto(`Domanda ${codDomanda} dell'area ${codArea} non configurata`)
    return risposte
  }
}
