import { expect, test, vi } from 'vitest'

/**
 * Simulates a new page: it has the texts of the sign-in page, and then loads the language table. `testi` are the responses to
 * that request, one after the other; null: the table is not found.
 */
async function conTabella(...testi: (string | null)[]) {
  vi.resetModules()
  vi.stubGlobal('TESTI_ACCESSO', { ENTRA: 'Entra', ENTE: 'Ente' })
  vi.stubGlobal('fetch', async () => {
    const testo = testi.length > 1 ? testi.shift()! : testi[0]!
    return new Response(testo, { status: testo === null ? 404 : 200 })
  })
  const { computed } = await import('vue')
  const { traduci, comeScritto, caricaLingua } = await import('./traduci')
  const mostrato = computed(() => [traduci('ENTRA'), traduci('PERCHE')])
  expect(mostrato.value).toEqual(['Entra', 'PERCHE'])
  await caricaLingua()
  return { mostrato, traduci, comeScritto, caricaLingua }
}

test('a language table written by hand can be read: comments, unquoted names, both quotes, a comma too many', async () => {
  const { traduci } = await conTabella(`[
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

test('each placeholder is replaced once, by the unchanged value', async () => {
  const { traduci } = await conTabella('[{"key": "LIMITI", "value": "{0} tra {1} e {2}, {0}"}]')
  expect(traduci('LIMITI', ['$&', 5])).toBe('$& tra 5 e {2}, {0}')
})

test("a facility's table changes texts of the sign-in that is on screen, and may leave out others", async () => {
  const { mostrato, traduci } = await conTabella('[{"key": "ENTRA", "value": "Accedi"}]')
  expect([...mostrato.value, traduci('ENTE')]).toEqual(['Accedi', 'PERCHE', 'Ente'])
})

test.each([null, '<html>', '{}'])('without a valid table (%s) only built-in texts are shown', async (testo) => {
  const { mostrato } = await conTabella(testo)
  expect(mostrato.value).toEqual(['Entra', 'PERCHE'])
})

test.each([null, '{"success": false}'])('the language table is loaded again only if it has failed (%s)', async (prima) => {
  const { caricaLingua, traduci } = await conTabella(prima, '[{"key": "PERCHE", "value": "Perché"}]', null)
  await caricaLingua()
  await caricaLingua()
  expect(traduci('PERCHE')).toBe('Perché')
})

test('a text that the facility has written is not taken for a language key', async () => {
  const { traduci, comeScritto } = await conTabella('[{"key": "CATETERE", "value": "Catetere vescicale"}]')
  expect([traduci('Catetere'), traduci(comeScritto('Catetere'))]).toEqual(['Catetere vescicale', 'Catetere'])
})
