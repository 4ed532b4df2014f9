import { gruppiVisibili } from '@/view/store/Impostazioni'
import { ControllerRegistrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'

/** An examination or a history whose form shows the groups that the profile's settings ask for. */
export abstract class ControllerAnamnesi<T extends { id: number | null }> extends ControllerRegistrazione<T> {
  /** The number under which the server knows the form, in its settings and in its saves. */
  abstract readonly idTabella: number
  abstract readonly servizioImpostazioni: string
  override fuocoSuNuovo = false
  /** The groups that the settings show, beside those that always stand in the form. */
  gruppi: ReadonlySet<string> = new Set()

  override async prepara() {
    this.parametriSalva = { idTabella: this.idTabella }
    this.gruppi = await gruppiVisibili(this.servizioImpostazioni, this.idTabella)
  }

  override senzaRegistrazione() {
    return 'bloccata' as const
  }
}
