import { reactive, watch } from 'vue'
import { leggi, ZelRootServer } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import { Messaggio } from '@/std/messaggi'
import { idOperatore } from '@/std/operatore'
import { zelValidId } from '@/std/valori'
import { apriPagina } from './apriPagina'
import type { Azione, SchermoRegistrazione } from './ControllerRegistrazione'

/** The kinds of registration that can be handed over to colleagues, each with the profile's setting that allows it. */
const COLONNE: Record<string, string> = {
  V: 'parametri',
  C: 'contenzioni',
  U: 'cadute',
  H: 'eventiAvversi',
  D: 'diari',
  G: 'catetere',
  E: 'lesioni',
  W: 'nutrizioni',
  Q: 'skInfezioni',
  Y: 'skStomia',
}

/** What it is called where it is read. */
export const STATO_CONSEGNA = 'stato della consegna'

/** What the server knows of a registration's handover. */
export interface StatoConsegna {
  /** Empty as long as there is none. */
  idConsegna: number | '' | null
  /** Somebody has read it. */
  letta: boolean
  compilatoreConsegna: number | null
}

/** The handover of the registration on screen, which its compiler may write to colleagues. */
export class Consegna {
  /** Known once the server has told it of this very registration. */
  stato: StatoConsegna | null = null
  /** What a screen adds to the editor's configuration, such as a first text. */
  parametri: Record<string, unknown> = {}

  constructor(private readonly schermo: SchermoRegistrazione) {
    const consegna = reactive(this) as this
    watch([() => schermo.registrazione, () => consegna.abilitata], () => {
      consegna.stato = null
      void schermo.aParte(STATO_CONSEGNA, () => consegna.leggiStato())
    })
    return consegna
  }

  /** Each kind of diary has a code of its own; one setting allows them all. */
  get abilitata() {
    const { tipoTestata, tipoConsegna = '' } = this.schermo
    const colonna = COLONNE[tipoTestata === 'Diari' ? 'D' : tipoConsegna]
    return colonna !== undefined && ZEL.moduli.modulo49.impostazioniConsegne?.[colonna] === 'T'
  }

  private async leggiStato() {
    const { registrazione, tipoConsegna } = this.schermo
    if (!this.abilitata || !registrazione) return
    const stato = await leggi<StatoConsegna>(`${ZelRootServer}/zel/qim/vz/ws/consegne/getStatoConsegnaByRiferimento`, {
      idRiferimento: registrazione.id,
      tipoConsegna,
    })
    if (registrazione === this.schermo.registrazione) this.stato = stato
  }

  get esiste() {
    return zelValidId(this.stato?.idConsegna)
  }
  private get annullata() {
    return this.schermo.blocco?.tipo === 'DEL'
  }

  /** The compiler writes the first handover, and whoever wrote it goes on with it. */
  private get permessa() {
    const { registrazione } = this.schermo
    if (!registrazione) return true
    if (!this.stato || registrazione.compilatore !== idOperatore()) return false
    return this.esiste ? this.stato.compilatoreConsegna === idOperatore() : !this.annullata
  }

  get azione(): Azione {
    return {
      id: 'BtnConsegna',
      icona: 'consegna',
      etichetta: 'Consegna',
      visibile: this.abilitata && this.schermo.scrivibile && this.permessa,
      comando: () => void this.apri(),
    }
  }

  /** The question before the registration is annulled. */
  get domandaAnnulla() {
    return this.esiste ? 'ANNULLAMENTO_RECORD_CONSEGNA_MOVIMENTATA' : 'MSG_ANNULLA_RECORD'
  }

  private apri() {
    const { registrazione, ospite, pagina } = this.schermo
    if (!registrazione || !this.stato) return Messaggio('ATTENZIONE', 'VZ_COMPILARE_PRIMA')
    return apriPagina({
      ...this.parametri,
      percorsoVideata: 'VZ.consegne.Consegne',
      nomeVideata: this.esiste ? 'VZ_GESTISCI_CONSEGNA' : 'VZ_INSERIMENTO_CONSEGNA',
      permesso: pagina.permesso,
      controllerForm: this.schermo,
      idRicovero: ospite?.idRicovero,
      anagraficaExtra: ospite ?? undefined,
      consegna: {
        ...this.stato,
        idRiferimento: registrazione.id,
        compilatoreReg: registrazione.compilatore,
        isRegAnnullata: this.annullata,
      },
    })
  }
}
