const due = (n: number) => String(n).padStart(2, '0')

const scrivi = (d: Date) =>
  `${d.getFullYear()}-${due(d.getMonth() + 1)}-${due(d.getDate())}T${due(d.getHours())}:${due(d.getMinutes())}:${due(d.getSeconds())}`

/**
 * In the night in which the clocks go forward, a date can't hold a time of the hour that is left out. One that was read from such
 * a time keeps its text here, and travels back as it came.
 */
const saltate = new WeakMap<Date, { testo: string; quando: number }>()

/** The one form in which a date travels: local date and time, without a zone. */
export function testoData(d: Date) {
  const saltata = saltate.get(d)
  return saltata?.quando === d.getTime() ? saltata.testo : scrivi(d)
}

/** Reads an ISO date or date-time, as local time when it names no zone; anything else is no date. */
export function leggiData(valore: unknown): Date | null {
  if (valore instanceof Date) return valore
  if (typeof valore !== 'string' || !/^\d{4}-\d\d-\d\d/.test(valore)) return null
  const data = new Date(valore.length === 10 ? `${valore}T00:00:00` : valore)
  const quando = data.getTime()
  if (Number.isNaN(quando)) return null
  const testo = /^[\d-]+T\d\d:\d\d:\d\d(?=$|\.\d+$)/.exec(valore)?.[0]
  const locale = scrivi(data)
  // Only a time left out keeps its day; 24:00 is the next day's midnight, which a date can hold.
  if (testo && testo !== locale && testo.slice(0, 10) === locale.slice(0, 10)) saltate.set(data, { testo, quando })
  return data
}
