import { apriPagina } from '@/view/zel-utils/registrazione/apriPagina'
import type { AssistitoRilevazione, EsitoRilevazione } from './Rilevazione'

/** What an opener tells the choice of an activity that nobody had planned. */
export interface BagNonProgrammata {
  /** For whom it is recorded. */
  assistito: AssistitoRilevazione
  /** How the opener names the resident, if not by the name alone. */
  nomeOspite?: string
  /** When it was carried out, if not now. */
  quando?: Date
  /** Ids of the activities to choose from; without them it is any that the operator carries out. */
  attivita?: readonly number[]
  /** Opened from a professional card. */
  fromSchede?: boolean
}

/**
 * Lets the user choose an activity that nobody had planned for a resident, and record it. What comes back is that of
 * `apriRilevazione`.
 */
export const rilevaNonProgrammata = (nomeVideata: string, bag: BagNonProgrammata) =>
  apriPagina<BagNonProgrammata, EsitoRilevazione>({
    percorsoVideata: 'ZelUtils.attivita.AttivitaNonProgrammata',
    nomeVideata,
    ...bag,
  })
