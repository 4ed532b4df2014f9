/** A finger on its way cannot stop sooner: what it touches until then was meant for what stood there before. */
export const IN_VOLO = 300
/** An impatient finger comes back to the same spot, and takes longer for that. */
const INSISTE = 650
/** How far around it, in pixels, that spot goes. */
const DITO = 24

/** Slower than this nobody taps without looking. */
const LENTO = 1000

let ultimoTocco = { x: 0, y: 0, quando: -Infinity, insiste: INSISTE }
window.addEventListener(
  'pointerdown',
  ({ clientX: x, clientY: y, timeStamp: quando }) => {
    const prima = ultimoTocco
    const pausa = quando - prima.quando
    const stessoPosto = Math.max(Math.abs(x - prima.x), Math.abs(y - prima.y)) < DITO
    // Whoever taps the same spot again and again goes on at that pace.
    const insiste = stessoPosto && pausa < LENTO ? Math.max(INSISTE, 1.5 * pausa) : INSISTE
    ultimoTocco = { x, y, quando, insiste }
  },
  true,
)

/** Lays a pane over everything that takes all taps on it, and goes once none has come for a while. */
function stendi(durata: number, posto?: Partial<CSSStyleDeclaration>) {
  // Only what is inside an open window lies above it.
  for (const strato of [document.body, ...document.querySelectorAll('dialog[open]')]) {
    const lastra = document.createElement('div')
    lastra.className = 'scudo'
    Object.assign(lastra.style, posto)
    let fine: ReturnType<typeof setTimeout>
    const resta = () => {
      clearTimeout(fine)
      fine = setTimeout(() => lastra.remove(), durata)
    }
    // The pane keeps the focus where it is, and a touch that ends after the pane has gone doesn't become a click.
    for (const tocco of ['touchstart', 'mousedown'])
      lastra.addEventListener(tocco, (evento) => {
        evento.preventDefault()
        resta()
      })
    strato.append(lastra)
    resta()
  }
}

/** What has just come to stand under the finger takes no tap for somewhat longer than all the rest. */
export function scudoSulDito() {
  const { x, y, quando, insiste } = ultimoTocco
  if (performance.now() - quando > insiste) return
  const lato = `${2 * DITO}px`
  stendi(insiste, { inset: `${y - DITO}px auto auto ${x - DITO}px`, width: lato, height: lato })
}

/** When another page takes the whole screen, or gives it back, taps already on their way reach nothing. */
export const scudo = () => stendi(IN_VOLO)

/** The same for a window: what it asks is not answered by a finger that was busy with something else. */
export function scudoFinestra() {
  scudo()
  scudoSulDito()
}
