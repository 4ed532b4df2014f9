import type { Dove } from '@/std/retrodatazione'
import type { Apritore } from '@/view/generali/arch/panelPortlet/PanelPortletController'
import { IN_VOLO } from '@/view/zel-utils/finestre/scudo'
import type { Diario } from './Diario'
import { DiarioStdController } from './DiarioStdController'

/** Writes diaries of one type, for one resident after the other or for the one whose care was being recorded. */
export class DiarioAzioniController extends DiarioStdController {
  override dove: Dove = 'dettaglio'
  private readonly controllerMenu = this.pagina.zelConfig.controllerMenu as Apritore | undefined

  /** What can be done with it stands under its text. */
  override get azioni() {
    return []
  }

  /** The resident has just been chosen in order to write about them. */
  override suNuovo() {
    super.suNuovo()
    if (this.pnlOpzioni || this.ripristinata) return
    // On a phone their list slides away first.
    setTimeout(() => this.scriviDaCapo(), IN_VOLO)
  }

  override aRecord(record: Diario) {
    return { ...super.aRecord(record), progrEsito: this.controllerMenu?.recordEvent?.id ?? null }
  }

  /** Whoever opened it shows the diary at once. */
  override destroy() {
    super.destroy()
    this.controllerMenu?.leggiDiario?.()
  }
}
