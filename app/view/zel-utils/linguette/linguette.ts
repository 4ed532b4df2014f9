import type { InjectionKey } from 'vue'
import type { NomeIcona } from '@/view/zel-utils/icone/icone'

export interface PropsLinguetta {
  /** By which the others know this tab. */
  nome: string
  /** A language key or a text. */
  titolo: string
  /** The word of the title that stands under the icon on a phone. */
  breve?: string
  icona?: NomeIcona
  badge?: string | number | null
  disable?: boolean
  nascosta?: boolean
  /** Holds no field of the record, such as a chart: it is built when it is first opened. */
  pigra?: boolean
  /** What it holds is built anew each time, and lives as long as the tab is open. */
  passeggera?: boolean
}

/** The tabs that a panel belongs to. */
export interface Linguette {
  readonly aperta: string | undefined
  registra: (linguetta: PropsLinguetta, pannello: HTMLElement) => void
  togli: (linguetta: PropsLinguetta) => void
  /** Opens a tab without asking, to show what is in it. */
  mostra: (nome: string) => void
  readonly id: string
}
export const linguetteKey: InjectionKey<Linguette> = Symbol('linguette')
