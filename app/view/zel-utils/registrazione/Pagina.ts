import type { Ospite, Permesso } from '@/data/ZEL'
import type { Livello } from '@/std/livelli'
import type { SchermoRegistrazione } from './ControllerRegistrazione'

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
  livelloPrec?: Livello
  /** The registration to show first. */
  idTestata?: number
  sottoTipoTestata?: string | number
  idModuloPrg?: string | number
  idVoceAgenda?: number
  /** Id of the menu entry. */
  idVideata?: string | number
  /** The resident of a page opened for a given one; else the selected resident. */
  anagraficaExtra?: Ospite
  /** Opened from outside the resident file: the way out is back, not the menu. */
  fromAzioni?: boolean
  /** A page without header that still names its resident. */
  pnlOspite?: boolean
  callBackOnBack?: () => void
  /** Further entries are between the opener and the hosted screen. */
  [voce: string]: unknown
}

/** The page that hosts a record screen, as the screen knows it. */
export interface Pagina {
  readonly zelConfig: BagPagina
  /** What the user may do here for this resident: a closed health record is read-only. */
  readonly permesso: Permesso
  /** The resident whose name the page shows, and to whom the screen writes. */
  readonly anagraficaCorrente: Ospite | null
  controller: SchermoRegistrazione | null
}

/** The configuration of a hosted record screen. */
export interface BagVideata {
  controllerPageStd: Pagina
}
