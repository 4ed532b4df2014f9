import type { Dove } from '@/std/retrodatazione'
import type { BagDiario } from '@/view/generali/panelPortlet/PanelPortletController'
import { IN_VOLO } from '@/view/zel-utils/finestre/scudo'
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
    // Whoever has touched a field before the form is ready stays there.
    setTimeout(() => document.activeElement?.matches('.controllo') || this.scriviDaCapo(), IN_VOLO)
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
