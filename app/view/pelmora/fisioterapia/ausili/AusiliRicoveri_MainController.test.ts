import { expect, test } from 'vitest'
import { apriVideata } from '@prove/schermo'
import { AusiliRicoveri_MainController, type Ausilio } from './AusiliRicoveri_MainController'

test('an aid without details says why, in the words of the server', async () => {
  const ritirato = { success: true, message: [{ testo: 'Ausilio ritirato' }] }
  const risposte = { 'fisioterapia/ausiliricoveri/detail': () => ritirato }
  const { schermo } = await apriVideata(AusiliRicoveri_MainController, 'S', risposte)
  await expect(schermo.leggiDettaglio({ id: 5 } as Ausilio)).rejects.toThrow('Ausilio ritirato')
})
