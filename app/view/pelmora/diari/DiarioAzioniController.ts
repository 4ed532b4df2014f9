import type { Dove } from '@/std/retrodatazione'
import type { BagDiario } from '@/view/generali/panelPortlet/PanelPortletController'
import type { BagPagina } from '@/view/zel-utils/registrazione/Pagina'
import type { Diario } from './Diario'
import { DiarioStdController } from './DiarioStdController'

/** Writes diaries of one type, for one resident after the other or for the one whose care was being recorded. */
export class DiarioAzioniController extends DiarioStdController {
  override dove: Dove = 'dettaglio'
  private readonly controllerMenu = (this.pagina.zelConfig as BagPagina & BagDiario).controllerMenu

  /** The resident has just been chosen in order to write about them. */
  override suNuovo() {
    super.suNuovo()
    if (this.pnlOpzioni || this.ripristinata) return
    // The form is drawn a moment later. Whoever has touched a field by then stays there.
    setTimeout(() => document.activeElement?.matches('.controllo') || this.scriviDaCapo(), 300)
  }

  override aRecord(record: Diario) {
    return { ...super.aRecord(record), progrEsito: this.controllerMenu?.recordEvent?.id ?? null }
  }

  /** The screen that opened this page reads its diary again. */
  override destroy() {
    super.destroy()
    this.controllerMenu?.leggiDiario?.()
  }
}
