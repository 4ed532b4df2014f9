import { beforeEach, expect, test, vi } from 'vitest'
import { Rifiuto, SenzaRisposta, type Messaggi } from '@/data/http'
import { chiedi, Messaggio, messaggi, mostraErrore, msgAdd, msgAddError, msgShow } from './messaggi'

beforeEach(() => {
  vi.useFakeTimers()
  messaggi.scatola = null
  messaggi.avvisi = []
})

const righe = () => (messaggi.scatola ?? messaggi.avvisi[0])?.righe.map(({ testo, punto }) => (punto ? `• ${testo}` : testo))

const [info, avvertimento, errore] = [0, 1, 2].map((tipo) => ({ tipo, testo: `${tipo}` }))

test.each<[string, Messaggi | undefined, boolean, string | null, string[] | undefined]>([
  ['nothing', undefined, true, null, undefined],
  ['an empty text', '', true, null, undefined],
  ['an empty list', [], true, null, undefined],
  ['a line', 'uno', true, null, ['• uno']],
  ['several lines, the first being a title', 'uno\ndue\ntre', true, null, ['• due', '• tre']],
  ['information', [info!, { testo: 'due\ntre' }], true, null, ['0', 'due', 'tre']],
  ['a warning', [info!, avvertimento!], true, 'MSG_WARNING_TROVATI: 1', ['1', '0']],
  [
    'everything',
    [info!, errore!, avvertimento!, errore!],
    false,
    'MSG_ERRORI_TROVATI: 2 - MSG_WARNING_TROVATI: 1',
    ['2', '2', '1', '0'],
  ],
  ['an error without a text', [{ tipo: 2 }], false, 'MSG_ERRORI_TROVATI: 1', []],
  ['an error whose text is null', JSON.parse('[{"tipo":2,"testo":null}]'), false, 'MSG_ERRORI_TROVATI: 1', []],
])('msgShow of %s', (_, contenuto, valido, conteggi, attese) => {
  expect(msgShow('Titolo', contenuto).valido).toBe(valido)
  expect(messaggi.scatola?.conteggi ?? null).toBe(conteggi)
  expect(righe()).toEqual(attese)
  vi.advanceTimersByTime(2000)
  expect(messaggi.avvisi).toEqual([])
})

test("a list keeps its items' own kinds when it joins another", () => {
  const lista: { testo?: string; tipo?: number }[] = []
  msgAdd(lista, 'uno')
  msgAddError(lista, [avvertimento!])
  msgAddError(lista, 'due')
  expect(lista.map(({ tipo }) => tipo)).toEqual([0, 1, 2])
})

test('a line of a question says by its first sign whether it has a bullet', () => {
  void Messaggio('ATTENZIONE', '£uno\n?due\ntre', 'YESNO')
  expect(righe()).toEqual(['uno', '• due', '• tre'])
  expect(messaggi.scatola?.pulsanti).toEqual(['yes', 'no'])
})

test('boxes wait for each other: each is read and answered, and failures that say the same are told once', async () => {
  const avviso = msgShow('Salvataggio', [avvertimento!]).risposta
  const letture = [1, 2, 3].map(() => mostraErrore(new SenzaRisposta('HTTP 500')).risposta)
  const domande = [chiedi('Eliminare?', ''), chiedi('Eliminare?', '')]
  const visti = (['ok', 'ok', 'yes', 'no'] as const).map((risposta) => {
    const { titolo, rispondi } = messaggi.scatola!
    const visto = titolo || righe()!.join()
    rispondi(risposta)
    return visto
  })
  expect(messaggi.scatola).toBeNull()
  expect(visti).toEqual(['Salvataggio', expect.stringMatching('non risponde'), 'Eliminare?', 'Eliminare?'])
  expect(await Promise.all([avviso, ...letture])).toEqual(['ok', 'ok', 'ok', 'ok'])
  expect(await Promise.all(domande)).toEqual([true, false])
})

test.each([
  [new Rifiuto('Data errata'), 'Data errata'],
  [new Rifiuto(null), 'Il server ha rifiutato la richiesta senza indicare il motivo.'],
  [new SenzaRisposta('HTTP 500'), 'Il server non risponde. Controllare la connessione e riprovare.'],
])('the user is told of %s', (fallimento, testo) => {
  mostraErrore(fallimento)
  expect(righe()).toEqual([testo])
})

test('a fault of the program is told without its details, which go to the console', () => {
  const console = vi.spyOn(globalThis.console, 'error').mockReturnValue()
  const guasto = new TypeError('x is undefined')
  mostraErrore(guasto)
  expect(righe()).toEqual([expect.stringMatching(/^Operazione non riuscita/)])
  expect(console).toHaveBeenCalledExactlyOnceWith(guasto)
})
