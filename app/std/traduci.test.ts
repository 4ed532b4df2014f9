import { expect, test, vi } from 'vitest'

/** A page of its own, whose language table has this text; none stands for a table that can't be fetched. */
async function conTabella(testo: string | null) {
  vi.resetModules()
  vi.stubGlobal('fetch', async () => new Response(testo, { status: testo === null ? 404 : 200 }))
  const { caricaLingua, traduci } = await import('./traduci')
  expect(traduci('PERCHE')).toBe('PERCHE')
  await caricaLingua('https://casa.example/it.json')
  return traduci
}

test('a table written by hand: comments, bare names, either quote, a comma too many', async () => {
  const traduci = await conTabella(`[
    /* domande */ {key: "PERCHE", value: "perchè"}, // poi corretta
    {key: 'SI_NO', value: 'Dire "s\\u00ec" o \\"no\\"'},
    {key: "PERCHE", value: "Perché"},
    {key: "XXX", value: ""}, {value: "senza chiave"}, null,
  ]`)
  expect(traduci('perche')).toBe('Perché')
  expect(traduci('SI_NO')).toBe('Dire "sì" o "no"')
  expect(traduci('xxx')).toBe('xxx')
  expect(traduci('Elimina')).toBe('Elimina')
})

test('each marker takes its value once, as it is written', async () => {
  const traduci = await conTabella('[{"key": "LIMITI", "value": "{0} tra {1} e {2}, {0}"}]')
  expect(traduci('LIMITI', ['$&', 5])).toBe('$& tra 5 e {2}, {0}')
})

test.each([null, '<html>', '{}'])('without a table (%s) every text is its key', async (testo) => {
  const traduci = await conTabella(testo)
  expect(traduci('PERCHE')).toBe('PERCHE')
})
