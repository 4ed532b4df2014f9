import { get, Rifiuto, scrive, type Argomento } from '../motore'
import type { Struttura } from '../struttura'

const TAG = /^[0-9A-F]{8}$/

/** Wristbands: one resident in four wears one from the start. */
export default ({ ospiti, ospite }: Struttura): Argomento => {
  const portatori = new Map(
    ospiti.filter((_, i) => i % 4 === 0).map((o) => [`04A6${o.idRicovero.toString(16).toUpperCase()}`, o.idRicovero]),
  )
  const controlla = (nfc: string) => {
    if (!TAG.test(nfc)) throw new Rifiuto(`Codice del braccialetto non valido: ${nfc}`)
  }

  return {
    servizi: {
      '/zel/qim/vz/ws/dossier/impostazioni/get': get('', () => ({ nfc: 'T' })),
      '/zel/qim/vz/ws/nfc/getnfcfromricovero': get('#idRicovero', ({ idRicovero }) =>
        [...portatori].filter(([, suo]) => suo === idRicovero).map(([nfc]) => ({ nfc })),
      ),
      '/zel/qim/vz/ws/nfc/getricoverofromnfc': get('nfc', ({ nfc }) => {
        controlla(nfc)
        return portatori.get(nfc) ?? null
      }),
      '/zel/qim/vz/ws/nfc/associa': scrive(
        get('#idRicovero nfc force', ({ idRicovero, nfc, force }) => {
          controlla(nfc)
          const altro = portatori.get(nfc)
          if (altro && altro !== idRicovero && force !== 'T') return [ospite(altro).nominativo]
          portatori.set(nfc, ospite(idRicovero).idRicovero)
          return []
        }),
      ),
    },
  }
}
