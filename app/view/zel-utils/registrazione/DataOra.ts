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
  /** The two fields of the header in which it is typed. They stand outside of the form, so they are checked apart from it. */
  campi: ReadonlySet<CampoAttivo> = new Set()
  mostraErrori = false
  /** A new object makes the fields drop what was typed in them, and show `giorno` and `ora` again. */
  scritta = {}

  private constructor(
    /** The server's time when writing began, or the one that was saved. */
    private readonly serverDate: Date,
    private readonly policy: Policy,
    private readonly dove: Dove,
    private readonly daSalvata = false,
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
    return new DataOra(quando, await leggiPolicy(), dove, true)
  }

  /** It is the one that was saved: today's rules don't judge it. */
  get comeSalvata() {
    return this.daSalvata && dmyIsEqual(this.giorno, this.serverDate) && this.ora === FormattaOra(this.serverDate)
  }

  get modificabili() {
    return modificabili(this.policy, this.dove)
  }

  /** Begins a minute ago, for what was done just before it is noted, unless that was yesterday. */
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

  /**
   * Now, by the server's clock. It is never earlier than the time with which writing began: should the device's clock be put back
   * meanwhile, that time would count as one still to come.
   */
  private get adesso() {
    return new Date(Math.max(adesso().getTime(), this.serverDate.getTime()))
  }
  /** Nothing is recorded before it happens: a time still to come is put back to now, and the user is told. True when it was. */
  async correggiFuturo() {
    if (this.valore <= this.adesso) return false
    await Messaggio('ATTENZIONE', 'VZ_DATA_FUTURO')
    this.giorno = this.adesso
    this.ora = FormattaOra(this.adesso)
    this.scritta = {}
    return true
  }

  /** Whether both fields hold a date and a time that can be saved; the first that doesn't gets the focus. */
  completa() {
    const errato = [...this.campi].find((campo) => campo.errore())
    this.mostraErrori = errato !== undefined
    errato?.fuoco()
    return !errato
  }

  /** The focus has left one of the two fields. Unless it went to the other one, the user has finished: a time to come is put right. */
  lasciati({ currentTarget, relatedTarget }: FocusEvent) {
    if (!(currentTarget as Element).contains(relatedTarget as Element | null)) void this.correggiFuturo()
  }

  /** The moment to save: the one that is shown, to the minute, also where nobody can choose it. */
  get valore(): Date {
    return sommaDataOra(this.giorno, this.ora)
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
