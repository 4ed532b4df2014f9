import { data, numero, spunta, testo, valore, type Campo } from '@/data/RecordStore'
import type { Opzione } from '@/view/zel-utils/campi/usaOpzioni'

/** A field of a long form: its name in the record, its label, and what it takes. */
export type Voce = { name: string; label?: string; se?: (record: RecordSezioni) => boolean } & (
  | { tipo: 'scelta' | 'piu'; domanda: number }
  | { tipo: 'fissa' | 'elenco'; opzioni: readonly Opzione[] }
  | { tipo: 'numero'; max: number; unita?: string; decimali?: number }
  | { tipo: 'testo'; maxlength: number }
  | { tipo: 'nota' | 'spunta' | 'data' | 'nascosta' }
)

export interface Sezione {
  /** Its settings show it under this name; without one it always shows. */
  gruppo?: string
  titolo?: string
  voci: readonly Voce[]
  sezioni?: readonly Sezione[]
}

/** What a form holds whose fields stand in a table. */
export type RecordSezioni = { id: number | null } & { [campo: string]: string | number | Date | null }

// The words that such a table is written in.
export const scelta = (name: string, domanda: number, label?: string): Voce => ({ tipo: 'scelta', name, domanda, label })
export const piu = (name: string, domanda: number, label?: string): Voce => ({ tipo: 'piu', name, domanda, label })
export const nota = (name: string, label = 'NOTE'): Voce => ({ tipo: 'nota', name, label })
export const spuntata = (name: string, label: string): Voce => ({ tipo: 'spunta', name, label })
export const giorno = (name: string, label: string): Voce => ({ tipo: 'data', name, label })
export const fino = (max: number, name: string, label: string, unita?: string): Voce => ({
  tipo: 'numero',
  name,
  label,
  max,
  unita,
})
export const breve = (maxlength: number, name: string, label: string): Voce => ({ tipo: 'testo', name, label, maxlength })
/** One of a few answers that never change, numbered from 1. */
export const unaDi = (name: string, label: string | undefined, ...testi: string[]): Voce => ({
  tipo: 'fissa',
  name,
  label,
  opzioni: testi.map((valore, i) => ({ codice: i + 1, valore })),
})
export const siONo = (name: string, label?: string): Voce => ({
  tipo: 'fissa',
  name,
  label,
  opzioni: [
    { codice: 'T', valore: 'SI' },
    { codice: 'F', valore: 'NO' },
  ],
})

const CAMPI: Record<Voce['tipo'], Campo<string | number | Date | null>> = {
  scelta: valore,
  piu: testo,
  fissa: valore,
  elenco: valore,
  numero,
  testo,
  nota: testo,
  spunta,
  data,
  nascosta: valore,
}

export const tutteLeVoci = (sezioni: readonly Sezione[]): Voce[] =>
  sezioni.flatMap((sezione) => [...sezione.voci, ...tutteLeVoci(sezione.sezioni ?? [])])

/** The record's fields, each as its component needs it. */
export const campiSezioni = (sezioni: readonly Sezione[]) => ({
  id: numero,
  ...Object.fromEntries(tutteLeVoci(sezioni).map(({ name, tipo }) => [name, CAMPI[tipo]])),
})
