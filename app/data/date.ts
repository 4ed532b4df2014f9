const due = (n: number) => String(n).padStart(2, '0')

/** The one form in which a date travels: local date and time, without a zone. */
export const testoData = (d: Date) =>
  `${d.getFullYear()}-${due(d.getMonth() + 1)}-${due(d.getDate())}T${due(d.getHours())}:${due(d.getMinutes())}:${due(d.getSeconds())}`

/** Reads an ISO date or date-time, as local time when it names no zone; anything else is no date. */
export function leggiData(valore: unknown): Date | null {
  if (valore instanceof Date) return valore
  if (typeof valore !== 'string' || !/^\d{4}-\d\d-\d\d/.test(valore)) return null
  const data = new Date(valore.length === 10 ? `${valore}T00:00:00` : valore)
  return Number.isNaN(data.getTime()) ? null : data
}
