/** A finger on its way cannot stop sooner: what it touches until then was meant for what stood there before. */
export const IN_VOLO = 300
/** Whoever taps the same spot again within this time may not have looked at it. */
const INSISTE = 1000
/** How far around it, in pixels, that spot goes. */
const DITO = 24

/** What answers a tap; a window does so around its sheet. */
const COMANDO = 'a, button, dialog, input, label, select, summary, textarea, [tabindex="0"]'
/** What else tells what a command does: a button that would now take back or go on with what it has just done is another one. */
const aspetto = (comando: Element) =>
  [
    ...['aria-expanded', 'aria-checked', 'aria-pressed'].map((stato) => comando.getAttribute(stato)),
    comando.matches('button') && comando.textContent,
  ].join()

let tocco = { x: 0, y: 0, quando: -Infinity }
/** The commands that stood under the finger, or so near that the browser would take it for them. */
let prima = new Map<Element, string>()

function sottoIlDito() {
  const comandi = new Map<Element, string>()
  for (const [x, y] of [
    [0, 0],
    [-1, 0],
    [1, 0],
    [0, -1],
    [0, 1],
  ] as const) {
    const comando = document.elementFromPoint(tocco.x + (x * DITO) / 2, tocco.y + (y * DITO) / 2)?.closest(COMANDO)
    if (comando) comandi.set(comando, aspetto(comando))
  }
  return comandi
}

/**
 * The second tap of a double one, and those of an impatient finger, are for what was there when it began. As soon as another
 * command has come to stand under it, a pane of clear glass covers the spot. It goes after a moment, or after two when it was
 * needed, however often it is tapped.
 */
function copriSeAltro() {
  const nuovo = [...sottoIlDito()].find(([comando, com]) => prima.get(comando) !== com)?.[0]
  if (!nuovo) return false
  const lastra = document.createElement('div')
  lastra.className = 'scudo'
  const [lato, { x, y }] = [`${2 * DITO}px`, tocco]
  Object.assign(lastra.style, { left: `${x - DITO}px`, top: `${y - DITO}px`, width: lato, height: lato })
  let servita = false
  // It keeps the focus where it is, and a touch that ends after it has gone doesn't become a click.
  for (const tipo of ['touchstart', 'mousedown'])
    lastra.addEventListener(tipo, (evento) => {
      evento.preventDefault()
      servita = true
    })
  // Only what is inside an open window lies above it.
  const strato = nuovo.closest('dialog') ?? document.body
  strato.append(lastra)
  const togli = () => lastra.remove()
  setTimeout(() => (servita ? setTimeout(togli, IN_VOLO) : togli()), IN_VOLO)
  return true
}

let sguardo: ReturnType<typeof setTimeout> | undefined
function sorveglia() {
  const ancora = !copriSeAltro() && performance.now() - tocco.quando < INSISTE
  sguardo = ancora ? setTimeout(sorveglia, 50) : undefined
}

const vicino = ({ clientX: x, clientY: y }: MouseEvent) => Math.max(Math.abs(x - tocco.x), Math.abs(y - tocco.y)) < DITO

/** The tap has come before the last look at the spot. */
let troppoPresto = false
window.addEventListener(
  'pointerdown',
  (evento) => {
    troppoPresto = sguardo !== undefined && evento.pointerType === 'touch' && vicino(evento) && copriSeAltro()
    clearTimeout(sguardo)
    sguardo = undefined
  },
  true,
)
window.addEventListener(
  'click',
  (evento) => {
    const { target, detail, clientX: x, clientY: y, timeStamp: quando } = evento
    // Keys make clicks without a count.
    if (!detail || (target as Element).matches('.scudo')) return
    if (troppoPresto) {
      evento.preventDefault()
      evento.stopPropagation()
      return
    }
    const ancora = vicino(evento)
    tocco = { x, y, quando }
    const ora = sottoIlDito()
    // While a command runs nothing can be touched: whoever taps on means that one.
    if (ora.size || !ancora) prima = ora
    sorveglia()
  },
  true,
)
