import { inject, reactive, watch, type InjectionKey } from 'vue'

/** The cards of the main view, in their order: moving to an earlier one slides the other way. */
export const LIVELLI = [
  'LevelOthers',
  'LevelMenuFascicolo',
  'LevelMenuAzioni',
  'Level0',
  'Level1',
  'Level2',
  'Level3',
  'Level4',
] as const
export type Livello = (typeof LIVELLI)[number]

export interface Pagina {
  chiave: number
  /** Class name of the page; its component is found by it. */
  classe: string
  zelConfig: object
  /** The level to return to when the page closes. */
  livelloPrec: Livello
}

export const livelli = reactive({
  attivo: 'Level0' as Livello,
  pagine: {} as Partial<Record<Livello, Pagina>>,
})

let ultima = 0

/** Puts a page on a level, in place of what was there, and shows it. */
export function apri(livello: Livello, classe: string, zelConfig: object = {}, livelloPrec = livelli.attivo) {
  livelli.pagine[livello] = { chiave: ++ultima, classe, zelConfig, livelloPrec }
  livelli.attivo = livello
}

/** Closes the page of a level and goes back to where it was opened from. */
export function chiudi(livello = livelli.attivo, versoLivello = livelli.pagine[livello]?.livelloPrec) {
  delete livelli.pagine[livello]
  if (versoLivello) livelli.attivo = versoLivello
}

const SEGUENTE: Partial<Record<Livello, Livello>> = { Level2: 'Level3', Level3: 'Level4' }

/** The level for a page opened on top of the given one. */
export const choseNextLevel = (livello: Livello): Livello => SEGUENTE[livello] ?? 'Level2'

export const livelloKey: InjectionKey<Livello> = Symbol('livello')

/** The level that holds the component being set up. */
export const mioLivello = () => inject(livelloKey)

/** Runs when the level that holds the component is shown again. */
export function alRitorno(passo: () => void) {
  const mio = mioLivello()
  watch(
    () => livelli.attivo,
    (attivo) => attivo === mio && passo(),
  )
}
