import { h, type FunctionalComponent, type VNodeChild } from 'vue'

const TABELLA = ['TABLE', 'CAPTION', 'THEAD', 'TBODY', 'TR', 'TH', 'TD']
const AMMESSI = new Set(['B', 'STRONG', 'I', 'EM', 'U', 'UL', 'OL', 'LI', 'BR', 'P', 'DIV', ...TABELLA])
const SOPPRESSI = new Set(['SCRIPT', 'STYLE', 'TEMPLATE', 'IFRAME', 'OBJECT', 'NOSCRIPT', 'TEXTAREA', 'TITLE'])

const nodi = (padre: Node): VNodeChild[] =>
  [...padre.childNodes].map((nodo) => {
    if (nodo.nodeType === Node.TEXT_NODE) return nodo.textContent
    if (!(nodo instanceof Element) || SOPPRESSI.has(nodo.tagName)) return null
    if (!AMMESSI.has(nodo.tagName)) return nodi(nodo)
    const colspan = nodo instanceof HTMLTableCellElement && nodo.colSpan > 1 ? nodo.colSpan : undefined
    return h(nodo.tagName.toLowerCase(), { colspan }, nodi(nodo))
  })

/**
 * Shows a text of the language table or of the server with its bold, italics, lists, tables, breaks and blocks.
 * The text is parsed in a document that runs nothing; all that is taken from it is the names of allowed elements, and how
 * many columns a cell spans.
 */
export const Markup: FunctionalComponent<{ testo: string }> = ({ testo }) =>
  // "<=70" is no markup; and only within a written-out body does a text keep the blank it begins with.
  /<[a-z/!]|&/i.test(testo) ? nodi(new DOMParser().parseFromString(`<body>${testo}`, 'text/html').body) : testo
Markup.props = ['testo']

/** What a person typed, made safe to stand inside a text that is shown with its markup. */
export const letterale = (testo: string | number | null | undefined) =>
  String(testo ?? '')
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')

/** The words of a text without its markup, for places where nothing but text can stand, such as the entries of a list. */
export const soloTesto = (testo: string) => new DOMParser().parseFromString(testo, 'text/html').body.textContent
