import { markRaw } from 'vue'
import { leggi, ZelRootServer } from '@/data/http'
import { ZEL, type Permesso } from '@/data/ZEL'
import { bloccando } from '@/std/attesa'
import { alRitorno } from '@/std/livelli'
import { unoAllaVolta } from '@/std/ordine'
import { leggiOspite, seleziona } from '@/view/generali/listaOspiti/ospiti'
import { apriVideata } from '@/view/generali/menuFascicolo/apriVideata'
import { qimCaricaImpoVideata } from '@/view/store/Impostazioni'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { scegli } from '@/view/zel-utils/elenco/scegli'
import { Filtri } from '@/view/zel-utils/filtri/Filtri'
import { Letture } from '@/view/zel-utils/registrazione/Letture'
import { codiceVideata, leggiSchedeProfessionali, type SchedaProfessionale } from '@/view/zel-utils/schedeProfessionali/schede'
import { righeBacheca, type RigaBacheca, type RispostaServizio } from './bacheca'
import { parametriBacheca, SCHEDE, type FiltroBacheca } from './filtro'

const WS = `${ZelRootServer}/zel/qim/vz/ws/schedaprofessionale`

/** How far back changes are looked for when the profile doesn't say. */
const GIORNI = 3

/** Waits until the tapped row is drawn as such: opening a window takes a slow tablet some time. */
const disegnata = () => new Promise((fatto) => requestAnimationFrame(() => setTimeout(fatto)))

/** What the professional cards of all residents say, one row each. */
export class SchedeProfessionaliController extends ZELViewController {
  readonly letture = new Letture()
  /** Null until the cards are known. */
  schede: readonly SchedaProfessionale[] | null = null
  private giorni: number | null = null
  /** The row of the resident whose card is being opened. */
  scelta: RigaBacheca | null = null
  /** The note that is being read. */
  nota: string | null = null

  readonly filtri = new Filtri<FiltroBacheca>({
    iniziali: () => ({
      sede: null,
      reparto: null,
      tipoVisual: SCHEDE,
      ggAddietro: this.giorni,
      soloAssistitiConModifiche: 'F',
      schede: (this.schede ?? []).map(({ id }) => id),
      attributi: [],
    }),
    applica: () => this.aggiornaStore(),
  })

  readonly residenti = new FonteElenco<RigaBacheca>(
    async (parametri) => this.soloNuove(righeBacheca(await leggi<RispostaServizio>(`${WS}/cruscotto/get`, parametri))),
    () => parametriBacheca(this.filtri.valori),
    { chiave: ({ idRicovero }) => String(idRicovero) },
  )

  /** A row that says the same as before stays the same: it is not drawn anew. */
  private soloNuove(righe: RigaBacheca[]): RigaBacheca[] {
    const prima = new Map(this.residenti.righe.map((riga) => [riga.idRicovero, riga]))
    return righe.map((riga) => {
      const vecchia = prima.get(riga.idRicovero)
      if (vecchia && JSON.stringify(vecchia) === JSON.stringify(riga)) return vecchia
      // Thousands of answers that nobody changes here.
      return { ...riga, argomenti: markRaw(riga.argomenti), risposte: markRaw(riga.risposte) }
    })
  }

  override init() {
    void this.letture.aParte('periodo delle variazioni', () => this.caricaPeriodo())
    // A card that was opened from here may say something else by now; the next one can be opened meanwhile.
    alRitorno(() => void this.residenti.rileggi())
    return this.letture.aParte('schede professionali', async () => {
      this.schede = await leggiSchedeProfessionali()
      const schede = this.schede.map(({ id }) => id)
      this.aggiornaFiltro({ schede })
      if (schede.length) void this.aggiornaStore()
    })
  }

  private async caricaPeriodo() {
    const servizio = '/zel/qim/vz/ws/schedaprofessionale/impostazioni/get'
    const impostazioni = await qimCaricaImpoVideata<{ numGiorni: number | null }>(servizio)
    this.giorni = impostazioni?.numGiorni ?? GIORNI
    // The user may have chosen a number of days before the setting arrived.
    if (this.filtri.record.ggAddietro === null) this.aggiornaFiltro({ ggAddietro: this.giorni })
  }

  /** What the panel begins with, once it is known. */
  private aggiornaFiltro(predefiniti: Partial<FiltroBacheca>) {
    Object.assign(this.filtri.record, predefiniti)
    Object.assign(this.filtri.valori, predefiniti)
  }

  aggiornaStore(): Promise<boolean> {
    return this.residenti.aggiornaStore()
  }

  get argomenti() {
    return this.residenti.righe[0]?.argomenti ?? []
  }

  /** Opens a card of the resident: the only one there is, or the one that is chosen. */
  readonly scegliScheda = unoAllaVolta(async (riga: RigaBacheca) => {
    this.scelta = riga
    try {
      await disegnata()
      const schede = (this.schede ?? []).map((scheda) => ({ ...scheda, valore: scheda.descTipologia }))
      const scheda = schede.length > 1 ? await scegli('Scelta schede', schede) : schede[0]
      if (scheda) await bloccando(() => this.apriScheda(riga.idRicovero, scheda))
    } finally {
      this.scelta = null
    }
  })

  private async apriScheda(idRicovero: number, scheda: SchedaProfessionale) {
    const codVideata = codiceVideata(scheda)
    const tipoPermesso = await leggi<Permesso>(`${ZelRootServer}/zel/gen/ws/pwd/videatepwd/getpermessobycodvideata`, {
      idProfiloPwdDeQim: ZEL.parametriGenerali.idProfiloPwdDeQim,
      codVideata,
    })
    const anagraficaExtra = await leggiOspite({ idRicovero })
    const voce = {
      form: 'VZ.schedeProfessionali.view.SchedeProfessionali',
      descrizione: scheda.descTipologia,
      codVideata: String(codVideata),
      tipoPermesso,
    }
    // Whoever is selected later, the page stays with the resident that it was opened for.
    if (apriVideata(voce, 'portlet', { tipo: 2, fromAzioni: true, anagraficaExtra })) seleziona(anagraficaExtra)
  }
}
