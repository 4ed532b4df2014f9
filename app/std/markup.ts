import { h, type FunctionalComponent, type VNodeChild } from 'vue'

const TABELLA = ['TABLE', 'CAPTION', 'THEAD', 'TBODY', 'TR', 'TH', 'TD']
const AMMESSI = ['B', 'STRONG', 'I', 'EM', 'U', 'UL', 'OL', 'LI', 'BR', 'P', 'DIV', ...TABELLA]
/** They come with texts that were written elsewhere: only what stands in them shows. */
const TRASPARENTI = [
  'SPAN',
  'FONT',
  'SMALL',
  'SUB',
  'SUP',
  'A',
  'IMG',
  'TFOOT',
  'COL',
  'COLGROUP',
  'H1',
  'H2',
  'H3',
  'H4',
  'H5',
  'H6',
]
const SOPPRESSI = ['SCRIPT', 'STYLE']

const NOMI = [...AMMESSI, ...TRASPARENTI, ...SOPPRESSI].join('|')
const ATTRIBUTO = String.raw`\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'<>]+)`
/** What is markup in a text. Anything else is as somebody typed it: "<di primo letto", "PA <=70", "<data>". */
const MARKUP = new RegExp(String.raw`(<!--.*?-->|</?(?:${NOMI})(?:${ATTRIBUTO})*\s*/?>|&(?:#\d+|#x[\da-f]+|[a-z]\w*);)`, 'gis')

/** What a person typed, made safe to stand inside a text that is shown with its markup. */
export const letterale = (testo: string | number | null | undefined) =>
  String(testo ?? '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')

/** Parses a text in a document that runs nothing. */
function leggi(testo: string) {
  const sicuro = testo.split(MARKUP).map((parte, i) => (i % 2 ? parte : letterale(parte)))
  // Only within a written-out body does a text keep the blank it begins with.
  return new DOMParser().parseFromString(`<body>${sicuro.join('')}`, 'text/html').body
}

const nodi = (padre: Node): VNodeChild[] =>
  [...padre.childNodes].map((nodo) => {
    if (nodo.nodeType === Node.TEXT_NODE) return nodo.textContent
    if (!(nodo instanceof Element) || SOPPRESSI.includes(nodo.tagName)) return null
    if (!AMMESSI.includes(nodo.tagName)) return nodi(nodo)
    const colspan = nodo instanceof HTMLTableCellElement && nodo.colSpan > 1 ? nodo.colSpan : undefined
    return h(nodo.tagName.toLowerCase(), { colspan }, nodi(nodo))
  })

/**
 * Shows a text of the language table or of the server with its bold, italics, lists, tables, breaks and blocks. All that is
 * taken from its markup is the names of allowed elements, and how many columns a cell spans.
 */
export const Markup: FunctionalComponent<{ testo: string | null | undefined }> = ({ testo }) =>
  testo && /[<&]/.test(testo) ? nodi(leggi(testo)) : testo
Markup.props = ['testo']

/** A long name such as "Allergie/Intolleranze" may break after the stroke. */
export const spezzabile = (testo: string) => testo.replace(/(?<!<)\//g, '/\u200b')

/** Its words alone, in one line, for where nothing but text can stand, such as the entries of a list. */
export const soloTesto = (testo: string | null | undefined) => leggi((testo ?? '').replace(/\s*<br>\s*/g, ' ')).textContent
