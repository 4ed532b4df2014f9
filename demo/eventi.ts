import type { Caso } from './caso'
import type { Campi, TipoRegistrazione } from './registrazioni'
import type { Struttura } from './struttura'

interface Evento {
  /** What the addresses of its services begin with. */
  base: string
  tipoTestata: string
  /** The field that holds its last day. */
  fine: string
}

/** The dated entries that follow an event: one every so many days, from its registration to its end. */
export const vociDi =
  ({ archivi }: Struttura, { base, tipoTestata, fine }: Evento) =>
  (servizio: string, ogni: number, campi: (caso: Caso) => Campi): TipoRegistrazione => ({
    base: `${base}/${servizio}`,
    di: 'idTe',
    storia: {
      ogni,
      campi,
      tra: (idTe) => {
        const evento = archivi.get(tipoTestata)!.trova(idTe)
        return [evento.data, evento[fine]]
      },
    },
  })
