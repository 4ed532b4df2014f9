import { data, numero, RecordStore, spunta, testo, valore, type Campo } from '@/data/RecordStore'
import type { FonteOpzioni, Opzione } from '@/view/zel-utils/campi/usaOpzioni'

/** What a form holds whose fields stand in a table. */
export type RecordSezioni = { id: number | null } & { [campo: string]: string | number | Date | null }

type SeVista = { /** It shows only then. */ se?: (record: RecordSezioni) => boolean }

/** A field of a long form: its name in the record, its label, and what it takes. */
export type Voce = { name: string; label?: string } & SeVista &
  (
    | { tipo: 'scelta' | 'piu'; da: Pick<FonteOpzioni, 'leggi' | 'domanda'> }
    | { tipo: 'fissa' | 'elenco'; opzioni: readonly Opzione[] }
    | { tipo: 'numero'; max?: number; unita?: string; decimali?: number }
    | { tipo: 'testo'; maxlength: number }
    | { tipo: 'nota' | 'siNo' | 'spunta' | 'soloSi' | 'data' | 'nascosta' }
  )

export interface Sezione extends SeVista {
  /** Its settings show it under this name; without one it always shows. */
  gruppo?: string
  titolo?: string
  voci: readonly Voce[]
  sezioni?: readonly Sezione[]
}

// The words that such a table is written in.
type Da = number | (() => Promise<readonly Opzione[]>)
/** A question of the answer catalogue, or a list of its own. */
const da = (quale: Da) => (typeof quale === 'number' ? { domanda: quale } : { leggi: quale })
export const scelta = (name: string, quale: Da, label?: string): Voce => ({ tipo: 'scelta', name, da: da(quale), label })
export const piu = (name: string, quale: Da, label?: string): Voce => ({ tipo: 'piu', name, da: da(quale), label })
export const nota = (name: string, label = 'NOTE'): Voce => ({ tipo: 'nota', name, label })
export const spuntata = (name: string, label: string): Voce => ({ tipo: 'spunta', name, label })
/** A box that is saved empty, not as "F", unless it is ticked: that is up to its screen. */
export const soloSi = (name: string, label: string): Voce => ({ tipo: 'soloSi', name, label })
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
/** One of a few answers that never change, each with its code. */
export const fra = (name: string, label: string | undefined, ...opzioni: [codice: string | number, valore: string][]): Voce => ({
  tipo: 'fissa',
  name,
  label,
  opzioni: opzioni.map(([codice, valore]) => ({ codice, valore })),
})
export const siONo = (name: string, label?: string): Voce => ({ tipo: 'siNo', name, label })

const CAMPI: Record<Voce['tipo'], Campo<string | number | Date | null>> = {
  scelta: valore,
  piu: testo,
  fissa: valore,
  elenco: valore,
  numero,
  testo,
  nota: testo,
  siNo: valore,
  spunta,
  soloSi: spunta,
  data,
  nascosta: valore,
}

export const tutteLeVoci = (sezioni: readonly Sezione[]): Voce[] =>
  sezioni.flatMap((sezione) => [...sezione.voci, ...tutteLeVoci(sezione.sezioni ?? [])])

/** The fields that are not asked for, as the answers stand. */
export const nonChieste = (sezioni: readonly Sezione[], record: RecordSezioni): string[] =>
  sezioni.flatMap((sezione) =>
    sezione.se?.(record) === false
      ? tutteLeVoci([sezione]).map(({ name }) => name)
      : [
          ...sezione.voci.flatMap(({ name, se }) => (se?.(record) === false ? name : [])),
          ...nonChieste(sezione.sezioni ?? [], record),
        ],
  )

/** The services of a form whose fields stand in a table, each read as its component needs it. */
export const storeSezioni = (sezioni: readonly Sezione[], base: string) => {
  const campi = Object.fromEntries(tutteLeVoci(sezioni).map(({ name, tipo }) => [name, CAMPI[tipo]]))
  return new RecordStore<RecordSezioni>({ id: numero, ...campi } as RecordStore<RecordSezioni>['campi'], base)
}
