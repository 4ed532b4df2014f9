import type { Ospite, Permesso } from '@/data/ZEL'
import type { PulsanteFloating } from '@/view/zel-utils/pulsanti/ButtonFloating.vue'

/** What an opener tells a standard page. */
export interface BagPagina {
  /** Class name of the screen to host. */
  percorsoVideata: string
  /** 1: a resident's registrations, under their header; 2: a screen without header, for new registrations. */
  tipo: 1 | 2
  /** A language key or a text. */
  nomeVideata: string
  permesso: Permesso
  codVideata?: string | number
  /** The registration to show first. */
  idTestata?: number
  /** What it is opened for was annulled: by whom and when. */
  annullamento?: string
  /** The page opens with a new registration already begun. */
  inScrittura?: boolean
  sottoTipoTestata?: string | number
  idModuloPrg?: string | number
  /** The resident of a page opened for a given one; else the selected resident. */
  anagraficaExtra?: Ospite
  /** Opened from outside the resident file: the way out is back, not the menu. */
  fromAzioni?: boolean
  /** The page names the resident, who can be changed there. */
  panelOspite?: boolean
  /** The screen works on one resident after the other: their list stands beside it where there is room. */
  listaOspiti?: boolean
  /** Opened from a professional card: the way out leads back to it, past the pages in between. */
  fromSchede?: boolean
}

/** A hosted screen, as its page knows it. */
export interface Schermo {
  /** The page's main buttons, from the corner upwards. */
  readonly pulsanti: readonly PulsanteFloating[]
  /** What the page's floating menu offers at this moment. */
  readonly menu: readonly PulsanteFloating[]
  /** Something would be lost or misplaced: neither the page nor its resident may change. */
  readonly occupata: boolean
  /** What holds page and resident back is a registration that was only begun: nothing is lost with it. */
  readonly intatta?: boolean
  /** Asks, where something would be lost, whether the user leaves a page that is not held back. */
  lascia?(): Promise<boolean>
  /** What is on screen is about to change: it can be looked at, not touched. */
  readonly inCarico: boolean
  /** Says by whom and when what is on screen was annulled; nothing of what still counts. */
  readonly annullamento?: string
  /** Says what could not be read, or nothing; it can be asked for again. */
  readonly mancanze: string
  riprova(): unknown
}

/** The page that hosts a screen, as the screen knows it. */
export interface Pagina {
  readonly zelConfig: BagPagina
  /** What the user may do here for this resident: a closed health record is read-only. */
  readonly permesso: Permesso
  /** The resident whose name the page shows, and to whom the screen writes; a screen with a list of its own may let go of them. */
  anagraficaCorrente: Ospite | null
  controller: Schermo | null
  /** What an opener that waits gets when the user leaves. */
  risultato?: unknown
  /** The screen's own way out, once its work is done; an opener that waits for a result gets it. */
  chiudi(risultato?: unknown): void
}

/** The configuration of a hosted screen. */
export interface BagVideata {
  controllerPageStd: Pagina
}
