import { expect, test } from 'vitest'
import { comprende } from './differenze'
import { Invio } from './Invio'
import type { EsitoSalva } from './salvataggio'

interface Nota {
  testo: string
  gradi?: number
}
interface Salvata extends Nota {
  id: number
}
/**
 * What happens to a request, in this order: it gets a response; it is handled, but the response is lost; it never reaches the
 * server; it is handled only after the client has checked whether it was.
 */
type Sorte = 'risponde' | 'arriva' | 'si perde' | 'tarda'

/** A server with its entries, and a form that can be confirmed repeatedly. */
function prova(correggibili: boolean) {
  let sorte: Sorte = 'risponde'
  let id = 0
  const server: Salvata[] = []
  const annullate: number[] = []
  const inRitardo: (() => void)[] = []

  async function manda(scrivi: () => void): Promise<EsitoSalva> {
    if (sorte === 'tarda') inRitardo.push(scrivi)
    else if (sorte !== 'si perde') scrivi()
    return { esito: sorte === 'risponde' ? 'riuscito' : 'incerto' }
  }
  const invio = new Invio<Nota, Salvata>({
    cerca: async () => {
      const adesso = server.map((salvata) => ({ ...salvata }))
      for (const arriva of inRitardo.splice(0)) arriva()
      return adesso
    },
    corrisponde: comprende,
    annulla: async (trovata) => {
      annullate.push(trovata.id)
      server.splice(
        server.findIndex((salvata) => salvata.id === trovata.id),
        1,
      )
    },
    ...(correggibili && {
      correggi: ({ id }, attuale) => manda(() => server.splice(0, server.length, ...server.map((s) => (s.id === id ? { ...attuale, id } : s)))), // prettier-ignore
    }),
  })
  async function conferma(nota: Nota, suaSorte: Sorte) {
    sorte = suaSorte
    const { esito } = await invio.salva(nota, () => manda(() => server.push({ ...nota, id: ++id })))
    return esito
  }
  return { conferma, annullate, note: () => server.map(({ id: _, ...nota }) => nota) }
}

const DORME = { testo: 'Dorme' }
const FEBBRE = { testo: 'Dorme', gradi: 37.8 }
const SVEGLIO = { testo: 'Sveglio' }

test.each<[string, [Nota, Sorte][], annullate: number, correggendo: number]>([
  ['unchanged', [[DORME, 'arriva'], [DORME, 'risponde']], 0, 0], // prettier-ignore
  ['unchanged, when the first one never arrived', [[DORME, 'si perde'], [DORME, 'risponde']], 0, 0], // prettier-ignore
  ['corrected', [[DORME, 'arriva'], [SVEGLIO, 'risponde']], 1, 0], // prettier-ignore
  ['corrected, when the first one never arrived', [[DORME, 'si perde'], [SVEGLIO, 'risponde']], 0, 0], // prettier-ignore
  ['with something taken out', [[FEBBRE, 'arriva'], [DORME, 'si perde'], [DORME, 'risponde']], 1, 0], // prettier-ignore
  ['because its correction was lost, too', [[DORME, 'arriva'], [FEBBRE, 'arriva'], [FEBBRE, 'risponde']], 1, 0], // prettier-ignore
  ['as it was at first', [[DORME, 'arriva'], [SVEGLIO, 'arriva'], [DORME, 'risponde']], 2, 0], // prettier-ignore
  ['unchanged, when the first one arrived late', [[DORME, 'tarda'], [DORME, 'arriva'], [DORME, 'risponde']], 1, 1], // prettier-ignore
  ['corrected, when all of them arrived late', [[DORME, 'tarda'], [FEBBRE, 'tarda'], [SVEGLIO, 'arriva'], [SVEGLIO, 'risponde']], 2, 1], // prettier-ignore
])('an entry that is confirmed again %s is saved once, with its last text', async (_, conferme, annullate, correggendo) => {
  for (const correggibili of [false, true]) {
    const { conferma, annullate: tolte, note } = prova(correggibili)
    const esiti: string[] = []
    for (const [nota, sorte] of conferme) esiti.push(await conferma(nota, sorte))
    expect([correggibili, esiti.at(-1), note(), tolte.length]).toEqual([
      correggibili,
      'riuscito',
      [conferme.at(-1)![0]],
      correggibili ? correggendo : annullate,
    ])
  }
})

test('after a save with response the next entry is a new one', async () => {
  const { conferma, note } = prova(true)
  for (const [nota, sorte] of [[DORME, 'arriva'], [DORME, 'risponde'], [SVEGLIO, 'risponde']] as const) await conferma(nota, sorte) // prettier-ignore
  expect(note()).toEqual([DORME, SVEGLIO])
})
