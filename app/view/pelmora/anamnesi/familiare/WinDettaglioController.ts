import { leggi } from '@/data/http'
import { data, leggiRecord, spunta, testo, type RecordDi } from '@/data/RecordStore'
import { uguali } from '@/view/zel-utils/campi/usaOpzioni'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { Letture } from '@/view/zel-utils/registrazione/Letture'
import { leggiFamiliari, SERVIZIO, type ChiaveDettaglio } from './Albero'

const campi = { descrizione: testo, note: testo, decesso: spunta, dataDecesso: data, noteDecesso: testo }

export interface BagDettaglio extends ChiaveDettaglio {
  idRicovero: number
}

/** Shows an entry of the family history; nobody changes it. */
export class WinDettaglioController extends ControllerModulo<
  RecordDi<typeof campi> & { familiare: string | null },
  BagDettaglio
> {
  readonly letture = new Letture()
  override record = { ...leggiRecord(campi), familiare: null as string | null }
  letto = false

  override get bloccato() {
    return true
  }

  override init() {
    const { codDiagnosi, idRicovero, codFamiliare } = this.zelConfig
    void this.letture.aParte('dettaglio', async () => {
      const riga = await leggi<object | null>(`${SERVIZIO}/getData`, { codDiagnosi, idRicovero, codFamiliare })
      Object.assign(this.record, leggiRecord(campi, { ...riga }))
      this.letto = true
    })
    void this.letture.aParte('familiare', async () => {
      this.record.familiare = (await leggiFamiliari())?.find(({ codice }) => uguali(codice, codFamiliare))?.valore ?? null
    })
  }
}
