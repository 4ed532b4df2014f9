import { leggiData } from '@/data/date'
import { Rifiuto } from './motore'

const TIPI: Record<string, { nome: string; forma: RegExp; leggi: (testo: string) => unknown }> = {
  '#': { nome: 'un numero', forma: /^-?\d+$/, leggi: Number },
  // Dates travel without a zone, which would move them.
  '@': { nome: 'una data locale', forma: /^\d{4}-\d\d-\d\d(T\d\d:\d\d(:\d\d)?)?$/, leggi: leggiData },
}

/** Reads the declared parameters; one that is missing or not of its kind refuses the request. */
export function leggiParametri(dichiarati: string, valore: (nome: string) => unknown) {
  const letti: Record<string, unknown> = {}
  for (const voce of dichiarati.split(' ').filter(Boolean)) {
    const [, segno = '', nome = '', facoltativo] = /^([#@]?)(\w+)(\??)$/.exec(voce) ?? []
    const testo = String(valore(nome) ?? '')
    if (!testo) {
      if (!facoltativo) throw new Rifiuto(`Manca il parametro ${nome}`, 400)
      continue
    }
    const tipo = TIPI[segno]
    if (tipo && !tipo.forma.test(testo)) throw new Rifiuto(`Il parametro ${nome} deve essere ${tipo.nome}: ${testo}`, 400)
    letti[nome] = tipo ? tipo.leggi(testo) : testo
  }
  return letti
}
