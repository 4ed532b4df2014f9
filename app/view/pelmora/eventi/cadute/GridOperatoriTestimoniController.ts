import type { Ospite } from '@/data/ZEL'
import { ControllerVideata } from '@/view/zel-utils/registrazione/ControllerVideata'
import type { BagVideata } from '@/view/zel-utils/registrazione/Pagina'
import type { Persona } from './Cadute'

/** What a registration says of one of its lists of people. */
export interface BagPersone {
  /** The list itself, in the record that is being written. */
  persone: Persona[]
  /** Witnesses may be relatives; whoever stepped in is staff. */
  testimoni: boolean
  modificabile: boolean
  anagraficaExtra?: Ospite
  /** The registration was annulled. */
  annullamento?: string
}

/** The people of a registration: they are saved with it. */
export class GridOperatoriTestimoniController extends ControllerVideata<object, BagVideata & BagPersone> {
  /** True while somebody is being added to the list. */
  inserimento = false

  override get pulsanti() {
    const { modificabile: visibile } = this.zelConfig
    const comando = () => void (this.inserimento = true)
    return [{ id: 'BtnNuovo', icona: 'aggiungi' as const, etichetta: 'Aggiungi', visibile, comando }]
  }

  aggiungi(persona: Persona) {
    this.zelConfig.persone.push(persona)
    this.inserimento = false
  }

  togli(persona: Persona) {
    const { persone } = this.zelConfig
    persone.splice(persone.indexOf(persona), 1)
  }
}
