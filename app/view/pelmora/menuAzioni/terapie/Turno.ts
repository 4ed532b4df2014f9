import { leggiData } from '@/data/date'
import { dmyIsEqual, FormattaData } from '@/std/date'
import { adesso } from '@/std/oggi'

/** A shift; of its dates only the time counts. */
export interface Turno {
  id: number
  descrizione: string
  dataInizio: string
  dataFine: string
}

/** As written: in the night that skips an hour a date is not at the time that was read. */
const minuti = (data: Date) => Number(FormattaData(data, 'H')) * 60 + Number(FormattaData(data, 'i'))
const inizio = (turno: Turno) => minuti(leggiData(turno.dataInizio)!)
const fine = (turno: Turno) => minuti(leggiData(turno.dataFine)!)
const oltreMezzanotte = (turno: Turno) => fine(turno) <= inizio(turno)

const alle = (giorno: Date, minuti: number, giorniDopo = 0) =>
  new Date(giorno.getFullYear(), giorno.getMonth(), giorno.getDate() + giorniDopo, 0, minuti)

/** From when to when therapies are looked at: the shift that begins on a day, or the whole day. */
export function finestra(giorno: Date, turno?: Turno) {
  if (turno)
    return { dataInizio: alle(giorno, inizio(turno)), dataFine: alle(giorno, fine(turno), oltreMezzanotte(turno) ? 1 : 0) }
  const dataFine = alle(giorno, 24 * 60 - 1)
  dataFine.setSeconds(59)
  return { dataInizio: alle(giorno, 0), dataFine }
}

/**
 * The moment of the period that has the time of another date, which may lie in it already: a night shift goes on into the next
 * day. What was given shortly before or after it belongs to the day that is nearer.
 */
export function momento(giorno: Date, data: Date, turno?: Turno) {
  const { dataInizio, dataFine } = finestra(giorno, turno)
  if (dataInizio <= data && data <= dataFine) return data
  const domani = turno && oltreMezzanotte(turno) && minuti(data) < (fine(turno) + inizio(turno)) / 2
  return alle(giorno, minuti(data), domani ? 1 : 0)
}

/** A night shift that is still going on in the small hours began the day before. */
export const iniziatoIeri = (turno: Turno, giorno: Date, ora = adesso()) =>
  oltreMezzanotte(turno) && dmyIsEqual(giorno, ora) && minuti(ora) < fine(turno)

/** The shift that is going on; of several, the one that began last. */
export function turnoCorrente(turni: readonly Turno[], ora = adesso()) {
  const adesso = minuti(ora)
  const daQuando = (turno: Turno) => (iniziatoIeri(turno, ora, ora) ? inizio(turno) - 24 * 60 : inizio(turno))
  return turni
    .filter((turno) => {
      const finisce = fine(turno) + (oltreMezzanotte(turno) && !iniziatoIeri(turno, ora, ora) ? 24 * 60 : 0)
      return daQuando(turno) < adesso && adesso < finisce
    })
    .sort((a, b) => daQuando(b) - daQuando(a))[0]
}
