import type { Parametri } from '@/data/http'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { leggiImpostazioniPatologie, type ImpostazioniPatologie } from '@/view/zel-utils/patologie/Icd'
import { nomePatologia, PATOLOGIE, patologie } from '@/view/zel-utils/patologie/Patologia'
import { apriPagina } from '@/view/zel-utils/registrazione/apriPagina'
import { ControllerElenco } from '@/view/zel-utils/registrazione/ControllerElenco'
import type { Filtro } from '@/view/zel-utils/registrazione/Testata'
import { STATI, type RigaPatologia } from './gestionePatologie/Voce'

/** The only version of the history that there is a screen for. */
const VERSIONE = 1

/** All pathologies and problems of a resident's stay. */
export class PatologieController extends ControllerElenco<RigaPatologia> {
  readonly filtriBase = []
  testata = { filtro: null as Filtro | null }
  impostazioni: ImpostazioniPatologie | null = null
  elenco = new FonteElenco<RigaPatologia>(`${PATOLOGIE}/list`, () => this.parametri)
  perStato = false
  /** The pathology or problem whose details are open. */
  dettaglio: RigaPatologia | null = null

  private get parametri(): Parametri {
    const { filtro } = this.testata
    return {
      idRicovero: this.ospite?.idRicovero,
      anamnesi: 'T',
      ...(filtro && {
        stato: STATI.flatMap(({ codice, filtro: spunta }) => (filtro[spunta] === 'T' ? codice : [])),
        tipo: (filtro.tipo as string | null) ?? undefined,
      }),
    }
  }

  get righe() {
    const { righe } = this.elenco
    return this.perStato ? [...righe].sort((a, b) => Number(a.stato) - Number(b.stato)) : righe
  }
  get disponibile() {
    return this.impostazioni?.tipoRemota === VERSIONE
  }

  override get pulsanti() {
    return this.disponibile ? super.pulsanti : []
  }

  override async init() {
    void super.init()
    await this.aParte('impostazioni delle patologie', async () => {
      this.impostazioni = await leggiImpostazioniPatologie()
      await this.aggiornaStore()
    })
  }

  override cambioOspite() {
    this.dettaglio = null
    this.testata.filtro = null
    super.cambioOspite()
  }

  override async aggiornaStore() {
    if (this.disponibile) await super.aggiornaStore()
  }

  override async nuovo() {
    const salvata = await apriPagina<object, boolean>({
      percorsoVideata: 'VZ.patologieproblemi.main.EditPatologia',
      nomeVideata: 'Nuova patologia o problema',
      permesso: this.pagina.permesso,
      anagraficaExtra: this.ospite!,
    })
    // A new pathology must show in the list, whatever the filter was looking for.
    if (salvata) this.testata.filtro = null
    await this.aggiornaStore()
  }

  annulla(riga: RigaPatologia) {
    return this.annullaVoce(patologie.indirizzo('delete'), { id: riga.id }, { data: riga.data, detto: nomePatologia(riga) })
  }
}
