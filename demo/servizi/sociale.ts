import { Caso } from '../caso'
import { get, json, Rifiuto, scrive, type Argomento, type PerAprire } from '../motore'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/anamnesi/sociale'

/** It is opened from the professional cards alone. */
export const perAprire: PerAprire = {
  'VZ.anamnesi.sociale.Sociale': ['VZ.schedeProfessionali.SchedeProfessionali', 'Apri la videata collegata a Isolamento'],
}

const PERSONE = [
  ['Anna', 'Figlia', 'Via Verdi 12, Carpi', '333 0112233'],
  ['Marco', 'Figlio', 'Corso Roma 4, Modena', '333 0445566'],
  ['Teresa', 'Sorella', 'Via dei Tigli 9, Correggio', '059 0778899'],
  ['Giorgio', 'Nipote', 'Via Po 31, Reggio Emilia', ''],
]

const RISPOSTE = {
  114050: ['Casa di proprietà al secondo piano, senza ascensore', 'Appartamento in affitto, vicino alla figlia'],
  114051: ['Pensione di reversibilità', 'Pensione e indennità di accompagnamento'],
  114052: ['Casalinga, poi sarta per trent’anni', 'Ha lavorato i campi con il marito'],
  // The profile asks this no longer.
  114053: ['Frequentava il circolo parrocchiale'],
}

interface Familiare {
  id: number
  idRicovero: number
  nominativo: string
  [campo: string]: unknown
}

/** Where the resident comes from: home, income, work, and who lives with them. */
export default ({ ospite, nuovoId }: Struttura): Argomento => {
  const nuclei = new Map<number, Familiare[]>()
  const riferimenti = (idRicovero: number) => {
    const [cognome] = ospite(idRicovero).nominativo.split(' ')
    const caso = new Caso(`riferimenti ${idRicovero}`)
    return PERSONE.filter(() => caso.forse(0.7)).map(([nome, ...altro]) => [`${cognome} ${nome!.toUpperCase()}`, ...altro])
  }
  const nucleo = (idRicovero: number) => {
    if (!nuclei.has(idRicovero)) {
      const [nominativo, grado, domicilio, telefono] = riferimenti(idRicovero)[0] ?? []
      const convivente = nominativo ? [{ id: nuovoId(), idRicovero, nominativo, grado, domicilio, telefono }] : []
      nuclei.set(idRicovero, convivente)
    }
    return nuclei.get(idRicovero)!
  }

  return {
    registrazioni: [
      {
        base: BASE,
        tipoTestata: 'AnamnesiSociale',
        storia: {
          ogni: 120,
          quante: 3,
          campi: (caso) => ({
            notePortlet: caso.uno(['La figlia viene ogni domenica', 'Amministratore di sostegno: il figlio']),
            dettagli: Object.entries(RISPOSTE).map(([codRisposta, note], i) => ({
              id: caso.intero(1000, 9999) * 10 + i,
              codRisposta: Number(codRisposta),
              note: caso.uno(note),
            })),
          }),
        },
        seSalva: [(r) => !Array.isArray(r.dettagli) && 'Mancano le risposte'],
      },
    ],
    risposte: {
      '1/140': ['Abitazione', 'Situazione economica', 'Lavoro', { descrizione: 'Tempo libero', abilitata: 'F' }],
    },
    impostazioni: {
      '/zel/qim/vz/ws/icf/impostazioni/get': [{ tipoICF: 1, guidata: 'T', checklist: 'F' }],
      [`${BASE}/impostazioni/get`]: [{}],
    },
    servizi: {
      '/zel/qim/vz/ws/anagrafica/personariferimento/cbox': get('#idRicovero', ({ idRicovero }) =>
        riferimenti(idRicovero).map((parti, codice) => ({ codice, valore: parti.join(' | ') })),
      ),
      [`${BASE}/familiari/list`]: get('#idRicovero', ({ idRicovero }) => nucleo(idRicovero)),
      [`${BASE}/familiari/new`]: scrive(
        json('#idRicovero nominativo', ({ idRicovero, nominativo }, { corpo }) => {
          if (!nominativo) throw new Rifiuto('Manca il nome del familiare')
          nucleo(idRicovero).push({ ...(corpo as object), id: nuovoId(), idRicovero, nominativo })
        }),
      ),
      [`${BASE}/familiari/delete`]: scrive(
        get('#id', ({ id }) => {
          const suo = [...nuclei.values()].find((familiari) => familiari.some((familiare) => familiare.id === id))
          if (!suo) throw new Rifiuto('Il familiare non è più nel nucleo')
          suo.splice(
            suo.findIndex((familiare) => familiare.id === id),
            1,
          )
        }),
      ),
    },
  }
}
