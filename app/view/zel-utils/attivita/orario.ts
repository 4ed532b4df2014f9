import { FormattaOra } from '@/std/date'

/** From when to when an activity is planned, where it has a time. */
export const orario = (dalle: string | null, alle: string | null) =>
  dalle ? `${FormattaOra(dalle)} - ${FormattaOra(alle)}` : 'Senza orario'
