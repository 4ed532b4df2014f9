import { expect, test } from 'vitest'
import { apriVideata } from '@prove/schermo'
import { AusiliRicoveri_MainController, type Ausilio } from './AusiliRicoveri_MainController'

test('if an aid has no details, the message of the server is shown', async () => {
  const ritirato = { success: true, message: [{ testo: 'Ausilio ritirato' }] }
  const risposte = { 'fisioterapia/ausiliricoveri/detail': () => ritirato }
  const { schermo } = await apriVideata(AusiliRicoveri_MainController, 'S', risposte)
  await expect(schermo.leggiDettaglio({ id: 5 } as Ausilio)).rejects.toThrow('Ausilio ritirato')
})
