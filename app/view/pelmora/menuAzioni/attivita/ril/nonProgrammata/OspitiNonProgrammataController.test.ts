import { expect, test, vi } from 'vitest'
import { livelli } from '@/std/livelli'
import { messaggi } from '@/std/messaggi'
import type { AttivitaAna } from '@/view/zel-utils/attivita/Attivita'
import { apriVideata } from '@prove/schermo'
import { OspitiNonProgrammataController } from './OspitiNonProgrammataController'

const activityAna = { id: 459, descrizione: 'Taglio dei capelli', idProfilo: 11 } as AttivitaAna

test('chosen residents stay chosen in their order, whatever the list shows, and the activity is recorded for all', async () => {
  const giorno = new Date('2026-03-09T00:00')
  const { schermo, pagina, chieste } = await apriVideata(
    OspitiNonProgrammataController,
    'S',
    {},
    { activityAna, storeEsiti: [], giorno },
  )
  const pronti = () => vi.waitFor(() => expect(schermo.assistiti.stato).toBe('pronta'))
  await pronti()
  void schermo.conferma(schermo.scelti)
  expect(messaggi.scatola).not.toBeNull()
  messaggi.scatola!.rispondi('ok')

  const [prima, seconda] = schermo.trovati
  schermo.segnati = [seconda!]
  schermo.segnati = [seconda!, prima!]
  schermo.cercato = 'minelli rosa'
  const [terzo] = schermo.trovati
  schermo.segnati = [terzo!]
  schermo.cambiaRaccomandati('T')
  await pronti()
  schermo.cercato = ''
  expect(schermo.trovati.every((uno) => uno.flagAttivitaRaccomandata)).toBe(true)
  expect(schermo.scelti).toEqual([seconda, prima, terzo])

  await schermo.conferma(schermo.scelti)
  expect(pagina.chiudi).toHaveBeenCalledOnce()
  expect(chieste('attivita/rilevazione/getempty')).toHaveLength(1)
  const [aperta] = Object.values(livelli.pagine)
  expect(aperta!.zelConfig).toMatchObject({
    nomeVideata: 'Taglio dei capelli',
    unplannedRecordEvent: { idAttivita: 459, data: '2026-03-09T10:20:00' },
    unplannedRecordsAssistiti: schermo.scelti,
    nomeOspite: `${seconda!.nominativo}, ${prima!.nominativo}, ${terzo!.nominativo} ${terzo!.dataNascitaFormatted}`,
  })
})
