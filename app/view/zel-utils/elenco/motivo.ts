import { Rifiuto, SenzaRisposta } from '@/data/http'

/** Why a read failed, where the server has said so. A fault of the program itself is thrown on. */
export function motivo(errore: unknown): string {
  if (errore instanceof Rifiuto) return errore.message
  if (errore instanceof SenzaRisposta) return ''
  throw errore
}
