import { expect, test } from 'vitest'
import { apriPagina, BRUNO, tutteLePagine } from '@prove/pagine'

const pagina = (await tutteLePagine()).find(({ videata }) => videata === 'VZ.eventi.lesioni.Lesioni')!

test('a lesion with an invalid date is not saved, and a date in a closed section is shown', { timeout: 30_000 }, async () => {
  const utente = await apriPagina(pagina, BRUNO)
  const campo = (nome: string) => utente.vede().campi.find((c) => c.nome === nome)
  const scrivi = async (nome: string, valore: string) => {
    utente.scrive(campo(nome)!, valore)
    await utente.rete.quiete()
  }
  await scrivi('consDermatologica', 'SI')
  await utente.tocca('BtnDettagli')
  await scrivi('dataToiletteChirurgica', '11/03/2026')
  await utente.tocca('BtnConferma')
  expect(campo('dataToiletteChirurgica')).toBeDefined()
  await scrivi('dataToiletteChirurgica', '10/03/2026')
  await utente.tocca('BtnConferma')
  expect(campo('dataToiletteChirurgica')).toBeUndefined()

  await scrivi('dataFine', '11/03/2026')
  await utente.tocca('BtnConferma')
  expect([await utente.legge(), utente.rete.scritte]).toEqual(['Correggere i valori segnalati', []])
  await utente.esce()
})
