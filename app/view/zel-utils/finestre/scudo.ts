/** A finger on its way cannot stop sooner: what it touches until then was meant for what stood there before. */
export const IN_VOLO = 300
/** Whoever has tapped comes back to the same spot within this time, if it was without looking. */
const INSISTE = 1000
/** How far around it, in pixels, that spot goes. */
const DITO = 24

const COMANDO = 'a, button, input, label, select, summary, textarea, [tabindex="0"]'
/** What a tap on an element does: a button that now closes what it has opened is another one. */
function comandoDi(elemento: Element | null) {
  const comando = elemento?.closest(COMANDO)
  if (!comando) return null
  return { comando, stato: ['expanded', 'checked', 'pressed'].map((nome) => comando.getAttribute(`aria-${nome}`)).join() }
}
type Comando = ReturnType<typeof comandoDi>

let ultimo = { x: 0, y: 0, quando: 0, comando: null as Comando }
let sguardo = 0

/**
 * The second tap of a double one, and those of an impatient finger, are for what was there when it began. As soon as another
 * command has come to stand under it, a pane of clear glass covers the spot. It goes after a moment, however often it is tapped.
 */
function sorveglia() {
  const { x, y, quando, comando: prima } = ultimo
  const sotto = document.elementFromPoint(x, y)
  const ora = comandoDi(sotto)
  if (ora && prima && (ora.comando !== prima.comando || ora.stato !== prima.stato)) copri(sotto!, x, y)
  else if (performance.now() - quando < INSISTE) sguardo = requestAnimationFrame(sorveglia)
}

function copri(sotto: Element, x: number, y: number) {
  const lastra = document.createElement('div')
  lastra.className = 'scudo'
  Object.assign(lastra.style, { left: `${x - DITO}px`, top: `${y - DITO}px`, width: `${2 * DITO}px`, height: `${2 * DITO}px` })
  // It keeps the focus where it is, and a touch that ends after it has gone doesn't become a click.
  for (const tocco of ['touchstart', 'mousedown']) lastra.addEventListener(tocco, (evento) => evento.preventDefault())
  // Only what is inside an open window lies above it.
  const strato = sotto.closest('dialog') ?? document.body
  strato.append(lastra)
  setTimeout(() => lastra.remove(), IN_VOLO)
}

window.addEventListener('pointerdown', () => cancelAnimationFrame(sguardo), true)
window.addEventListener(
  'click',
  ({ target, detail, clientX: x, clientY: y, timeStamp: quando }) => {
    // Keys make clicks without a count.
    if (!detail || (target as Element).matches('.scudo')) return
    const stessoPosto = Math.max(Math.abs(x - ultimo.x), Math.abs(y - ultimo.y)) < DITO
    // While a command runs nothing can be touched: whoever taps on means that one.
    const comando = comandoDi(target as Element) ?? (stessoPosto ? ultimo.comando : null)
    ultimo = { x, y, quando, comando }
    if (comando) sorveglia()
  },
  true,
)
