import { suTelefono } from '@/device/schermo'
import { chiudi, livelli } from '@/std/livelli'
import { avviso } from '@/std/messaggi'
import { classeDiForm } from '@/std/videate'
import { dimenticaLista } from '@/view/generali/listaOspiti/lista'
import { deseleziona } from '@/view/generali/listaOspiti/ospiti'
import { codiceVoce, leggiVoci, type VoceVideata } from '@/view/generali/menuFascicolo/voci'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { apriPagina } from '@/view/zel-utils/registrazione/apriPagina'

/** The ward-wide actions, by code, in the order of their tiles. */
const CODICI = [
  'Azioni Diari Parametri',
  'Somministrazione Terapie',
  'Azioni Rilevazione Attivita',
  'Consegne libere - da reparto',
]
const CONSEGNE = 'VZ.consegne.view.ConsegneLibereReparto'

const vociAzioni = (voci: VoceVideata[]) => CODICI.flatMap((codice) => voci.filter((voce) => codiceVoce(voce) === codice))

/** What is done for the whole ward, without choosing a resident first. */
export class MenuAzioniController extends ZELViewController<{ idBottone: number | string }> {
  readonly voci = new FonteElenco<VoceVideata>(() => {
    const { idBottone } = this.zelConfig
    return leggiVoci('getVideatePortlet', { idBottone }, `menuVideate${idBottone}`, vociAzioni)
  })

  override init() {
    void this.voci.aggiornaStore()
  }

  override destroy() {
    dimenticaLista()
  }

  /** Opens an entry, once however often it is tapped. */
  apriVoce(voce: VoceVideata) {
    if (livelli.attivo !== 'LevelMenuAzioni') return
    if (voce.form === CONSEGNE && voce.tipoPermesso !== 'S') {
      avviso('Non hai i permessi di scrittura per questa funzionalità')
      return
    }
    // Each action begins without a resident: whoever was selected elsewhere is not the one that it is about.
    dimenticaLista()
    deseleziona()
    void apriPagina({
      percorsoVideata: classeDiForm(voce.form ?? '').replace('VZ.', 'VZ.menuAzioni.'),
      nomeVideata: voce.descrizione.replace('Azioni', '').trim(),
      permesso: voce.tipoPermesso,
      // A tablet has room for the list of the residents beside the therapies.
      panelOspite: voce.codVideata === 'Somministrazione Terapie' && suTelefono(),
    })
  }

  chiudiMenu() {
    chiudi('LevelMenuAzioni')
  }
}
