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

test('items keep their own types when their list is added to another one', () => {
  const lista: { testo?: string; tipo?: number }[] = []
  msgAdd(lista, 'uno')
  msgAddError(lista, [avvertimento!])
  msgAddError(lista, 'due')
  expect(lista.map(({ tipo }) => tipo)).toEqual([0, 1, 2])
})

test('the first character of a line decides whether it has a bullet', () => {
  void Messaggio('ATTENZIONE', '£uno\n?due\ntre', 'YESNO')
  expect(righe()).toEqual(['uno', '• due', '• tre'])
  expect(messaggi.scatola?.pulsanti).toEqual(['yes', 'no'])
})

test('boxes appear one after the other, and equal errors only once', async () => {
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
])('the message for %s', (fallimento, testo) => {
  mostraErrore(fallimento)
  expect(righe()).toEqual([testo])
})

test('an error in the program is shown without its details, which are logged in the console', () => {
  const console = vi.spyOn(globalThis.console, 'error').mockReturnValue()
  const guasto = new TypeError('x is undefined')
  mostraErrore(guasto)
  expect(righe()).toEqual([expect.stringMatching(/^Operazione non riuscita/)])
  expect(console).toHaveBeenCalledExactlyOnceWith(guasto)
})
