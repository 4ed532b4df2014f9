import { h, type FunctionalComponent, type VNodeChild } from 'vue'

const AMMESSI = new Set(['B', 'STRONG', 'I', 'EM', 'U', 'UL', 'OL', 'LI', 'BR', 'P'])
const SOPPRESSI = new Set(['SCRIPT', 'STYLE', 'TEMPLATE', 'IFRAME', 'OBJECT', 'NOSCRIPT', 'TEXTAREA', 'TITLE'])

const nodi = (padre: Node): VNodeChild[] =>
  [...padre.childNodes].map((nodo) => {
    if (nodo.nodeType === Node.TEXT_NODE) return nodo.textContent
    if (!(nodo instanceof Element) || SOPPRESSI.has(nodo.tagName)) return null
    return AMMESSI.has(nodo.tagName) ? h(nodo.tagName.toLowerCase(), nodi(nodo)) : nodi(nodo)
  })

/**
 * Shows a text of the language table or of the server with its bold, italics, lists and breaks.
 * The text is parsed in a document that runs nothing, and only the names of allowed elements are taken from it.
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
