import { expect, test, vi } from 'vitest'
import { apriVideata, type Risposte } from '@prove/schermo'
import { TerapieMainController } from './TerapieMainController'

const letta = ({ elenco }: TerapieMainController) => vi.waitFor(() => expect(elenco.stato).toBe('pronta'))

test('the list is requested with the version from the settings, which are loaded only once', async () => {
  const risposte: Risposte = { 'terapie/impostazioni/get': () => Promise.reject(new TypeError('Failed to fetch')) }
  const { schermo, chieste } = await apriVideata(TerapieMainController, 'S', risposte)
  await vi.waitFor(() => expect(schermo.elenco.stato).toBe('errore'))
  expect(chieste('terapie/presc/src')).toEqual([])
  delete risposte['terapie/impostazioni/get']
  await schermo.aggiornaStore()
  await schermo.aggiornaStore()
  const domanda = 'versione=2&idRicovero=7002&ordineCondSomm=T&storico=false&attiveSospese=E&me='
  expect(chieste('terapie/presc/src').map(({ query }) => query.toString())).toEqual([domanda, domanda])
  expect(chieste('terapie/impostazioni/get')).toHaveLength(2)
})

test('the details are added to the row, and do not clear its values', async () => {
  const { schermo } = await apriVideata(TerapieMainController)
  await letta(schermo)
  const [terapia] = schermo.elenco.righe
  const { desFarmaco } = terapia!
  await schermo.leggiDettaglio(terapia!)
  expect(terapia).toMatchObject({ desFarmaco, compilatoreFigProf: 'Medico', motivoPrescrizioneDesc: 'Ipertensione arteriosa' })
})
