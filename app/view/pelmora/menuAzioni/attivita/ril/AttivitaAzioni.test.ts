import { afterEach, expect, test, vi } from 'vitest'
import { apriPagina, BRUNO, tutteLePagine } from '@prove/pagine'
import type { Utente } from '@prove/utente'

const pagina = (await tutteLePagine()).find(({ videata }) => videata === 'VZ.menuAzioni.attivita.ril.AttivitaAzioni')!

// The first test waits for the files of the screen.
vi.setConfig({ testTimeout: 30_000 })

let utente: Utente
afterEach(() => utente.esce())

test('one outcome for several residents: a tap on a heading marks all except absent ones, and the page says so', async () => {
  utente = await apriPagina(pagina, BRUNO, async (procedi, { servizio }) => {
    if (servizio !== 'attivita/rilevazione/listutenti') return procedi()
    const { data } = (await (await procedi()).json()) as { data: { nominativo: string }[] }
    const primi = data.filter(({ nominativo }) => nominativo.startsWith('ABRAMI'))
    return Response.json({
      success: true,
      data: primi.map((r) => ({ ...r, effettuata: null, ospiteAssente: r.nominativo === 'ABRAMI CARLA' })),
    })
  })
  const detto = () => utente.vede().righe.filter((riga) => riga.includes('assenti'))
  const segnate = () => document.querySelectorAll('li [aria-checked=true]').length
  await utente.tocca('Igiene del mattino')
  await utente.tocca('BtnEsitoMassivo')
  await utente.tocca('Pianificazioni non legate ad orario')
  expect([detto(), segnate()]).toEqual([['Un titolo segna tutti, tranne gli assenti (A).'], 4])
})

test('while residents are marked, one that a colleague records meanwhile stays in its place, but is not marked any more', async () => {
  utente = await apriPagina(pagina, BRUNO)
  await utente.tocca('Idratazione')
  const righe = () => [...document.querySelectorAll('[data-ref=Rilevazioni] li')]
  const nomi = () => righe().map((riga) => riga.querySelector('b')!.textContent)
  const segnate = () => righe().map((riga) => riga.querySelector('[aria-checked=true]') !== null)
  const clicca = (quale: string) => {
    document.querySelector<HTMLElement>(`[data-ref=Rilevazioni] ${quale}`)!.click()
    return utente.rete.quiete()
  }
  // The list that is loaded again after an outcome arrives late.
  utente.rete.strada = async (procedi, { servizio }, rete) => {
    if (servizio !== 'attivita/rilevazione/listutenti') return procedi()
    await rete.trattieni()
    const { data } = (await (await procedi()).json()) as { data: { nominativo: string }[] }
    return Response.json({ success: true, data: data.map((r) => (r.nominativo === primo ? { ...r, effettuata: 'T' } : r)) })
  }
  await clicca('[aria-label=Eseguita]')
  await utente.tocca('BtnEsitoMassivo')
  const [prima, [primo]] = [nomi(), nomi()]
  await clicca('.voce')
  expect(segnate()[0]).toBe(true)
  await utente.rete.rilascia()
  expect([nomi(), segnate()[0]]).toEqual([prima, false])
  await clicca('.gruppo')
  expect([segnate()[0], segnate()[1]]).toEqual([false, true])
})
