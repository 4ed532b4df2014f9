const due = (n: number) => String(n).padStart(2, '0')

const scrivi = (d: Date) =>
  `${d.getFullYear()}-${due(d.getMonth() + 1)}-${due(d.getDate())}T${due(d.getHours())}:${due(d.getMinutes())}:${due(d.getSeconds())}`

/**
 * What was read goes back as it was written. In the night that skips an hour a date can't hold the times of that hour, and a device
 * may find only later in which time zone it is.
 */
const lette = new WeakMap<Date, { testo: string; quando: number }>()

/** The one form in which a date travels: local date and time, without a zone. */
export function testoData(d: Date) {
  const letta = lette.get(d)
  return letta?.quando === d.getTime() ? letta.testo : scrivi(d)
}

/** Reads an ISO date or date-time, as local time when it names no zone; anything else is no date. */
export function leggiData(valore: unknown): Date | null {
  if (valore instanceof Date) return valore
  if (typeof valore !== 'string' || !/^\d{4}-\d\d-\d\d/.test(valore)) return null
  const data = new Date(valore.length === 10 ? `${valore}T00:00:00` : valore)
  const quando = data.getTime()
  if (Number.isNaN(quando)) return null
  const testo = /^[\d-]+T\d\d:\d\d:\d\d(?=$|\.\d+$)/.exec(valore)?.[0]
  // 24:00 is another day: its date holds it.
  if (testo?.slice(0, 10) === scrivi(data).slice(0, 10)) lette.set(data, { testo, quando })
  return data
}
