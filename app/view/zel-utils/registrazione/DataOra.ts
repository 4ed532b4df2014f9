import { dmyIsEqual, FormattaOra, sommaDataOra } from '@/std/date'
import { avviso, Messaggio, msgShowError } from '@/std/messaggi'
import { adesso } from '@/std/oggi'
import { leggiPolicy, modificabili, type Dove, type Policy } from '@/std/retrodatazione'
import { getServerTime } from '@/std/servizi'
import type { CampoAttivo } from '@/view/zel-utils/modulo/ControllerModulo'

/** The date and time of what is being written: the server's now, moved as far as the profile allows. */
export class DataOra {
  giorno: Date
  ora: string
  /** Its fields in the header, which belong to no form: they show it, and what they refuse is not saved. */
  campi: ReadonlySet<CampoAttivo> = new Set()
  mostraErrori = false
  /** Another one each time that the fields have to forget what was typed. */
  scritta = {}

  private constructor(
    /** The server's time when writing began, or the one that was saved. */
    private readonly serverDate: Date,
    private readonly policy: Policy,
    private readonly dove: Dove,
  ) {
    this.giorno = serverDate
    this.ora = FormattaOra(serverDate)
  }

  static async adesso(dove: Dove): Promise<DataOra> {
    const [serverDate, policy] = await Promise.all([getServerTime(), leggiPolicy()])
    return new DataOra(serverDate, policy, dove)
  }

  /** The date and time of what is saved already, to be corrected as far as the profile allows. */
  static async salvata(quando: Date, dove: Dove): Promise<DataOra> {
    return new DataOra(quando, await leggiPolicy(), dove)
  }

  get modificabili() {
    return modificabili(this.policy, this.dove)
  }

  /** For what was done just before it is noted; the day stays the same. */
  unMinutoFa() {
    const prima = new Date(this.serverDate.getTime() - 60_000)
    if (dmyIsEqual(prima, this.serverDate)) this.ora = FormattaOra(prima)
  }

  /** An emptied field keeps its last value: a registration always has its day and its hour. */
  scriviGiorno(giorno: Date | null) {
    if (giorno) this.giorno = giorno
  }
  scriviOra(ora: string) {
    if (ora) this.ora = ora
  }

  /** Now, by the server's clock; its own time is never refused, should the device's clock be put back meanwhile. */
  private get adesso() {
    return new Date(Math.max(adesso().getTime(), this.serverDate.getTime()))
  }
  /** Nothing is recorded before it happens: true when the user had to be told, and the clock went back to now. */
  async correggiFuturo() {
    if (this.valore <= this.adesso) return false
    await Messaggio('ATTENZIONE', 'VZ_DATA_FUTURO')
    this.giorno = this.adesso
    this.ora = FormattaOra(this.adesso)
    this.scritta = {}
    return true
  }

  /** Its fields hold what they show; otherwise the first that doesn't gets the focus. */
  completa() {
    const errato = [...this.campi].find((campo) => campo.errore())
    this.mostraErrori = errato !== undefined
    errato?.fuoco()
    return !errato
  }

  /** The user has left its two fields, and not just one for the other. */
  lasciati({ currentTarget, relatedTarget }: FocusEvent) {
    if (!(currentTarget as Element).contains(relatedTarget as Element | null)) void this.correggiFuturo()
  }

  /** The moment to save. */
  get valore(): Date {
    const { data, ora } = this.modificabili
    return data || ora ? sommaDataOra(this.giorno, this.ora) : this.serverDate
  }
}

/** What the date and time of something new are called, where they are read. */
export const DATA_E_ORA = 'data e ora'

/** Whether something new may be saved: the user has seen under which date and time, and it is none still to come. */
export async function dataVista(nuova: { readonly dataOra: DataOra | null; serve(cosa: string): Promise<boolean> }) {
  const { dataOra } = nuova
  if (dataOra) {
    if (await dataOra.correggiFuturo()) return false
    if (dataOra.completa()) return true
    msgShowError('', 'Correggere la data e l’ora della registrazione')
    return false
  }
  if (await nuova.serve(DATA_E_ORA)) avviso('Controllare data e ora, poi confermare di nuovo')
  else msgShowError('', 'Il server non ha dato data e ora: nulla è stato salvato. Riprovare.')
  return false
}
