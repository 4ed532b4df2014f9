import { FormattaOra, sommaDataOra } from '@/std/date'
import { Messaggio } from '@/std/messaggi'
import { leggiPolicy, modificabili, type Dove, type Policy } from '@/std/retrodatazione'
import { getServerTime } from '@/std/servizi'

/** The date and time of what is being written: the server's now, moved as far as the profile allows. */
export class DataOra {
  giorno: Date
  ora: string

  private constructor(
    /** The server's time when writing began; nothing lies after it. */
    readonly serverDate: Date,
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

  get modificabili() {
    return modificabili(this.policy, this.dove)
  }

  /** An emptied field keeps its last value: a registration always has its day and its hour. */
  scriviGiorno(giorno: Date | null) {
    if (giorno) this.giorno = giorno
  }
  scriviOra(ora: string) {
    if (ora) this.ora = ora
  }

  /** Now, by the later of the device's clock and the server's: a slow device must not refuse the server's own time. */
  private get adesso() {
    return new Date(Math.max(Date.now(), this.serverDate.getTime()))
  }
  /** Nothing is recorded before it happens: true when the user had to be told, and the clock went back to now. */
  async correggiFuturo() {
    if (this.valore <= this.adesso) return false
    await Messaggio('ATTENZIONE', 'VZ_DATA_FUTURO')
    this.giorno = this.adesso
    this.ora = FormattaOra(this.adesso)
    return true
  }

  /** The moment to save. */
  get valore(): Date {
    const { data, ora } = this.modificabili
    return data || ora ? sommaDataOra(this.giorno, this.ora) : this.serverDate
  }
}
