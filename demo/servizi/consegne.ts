import { get, type Argomento } from '../motore'

const TIPI =
  'cadute catetere contenzioni eventiAvversi lesioni nutrizioni skInfezioni skStomia diari parametri rivalutazione attivita'

/** What the client asks about handovers outside their own screens: which kinds may be handed over, and how many wait. */
export default (): Argomento => ({
  impostazioni: {
    '/zel/qim/vz/ws/consegne/person/getByProfilo': [Object.fromEntries(TIPI.split(' ').map((tipo) => [tipo, 'T']))],
  },
  servizi: {
    '/zel/qim/vz/ws/consegne/listWdg': get('#idOperatore #idProfilo figProf figProfDest', () => [
      { id: 1 },
      { id: 2 },
      { id: 3 },
    ]),
    '/zel/qim/vz/ws/consegne/getStatoConsegnaByRiferimento': get('#idRiferimento tipoConsegna', () => ({
      idConsegna: null,
      letta: false,
      compilatoreConsegna: null,
    })),
  },
})
