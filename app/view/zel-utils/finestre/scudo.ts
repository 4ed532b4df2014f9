/** A finger on its way cannot stop sooner: what it touches until then was meant for what stood there before. */
export const IN_VOLO = 300

/** When another page or a window takes the whole screen, or gives it back, taps already on their way reach nothing. */
export function scudo() {
  // Only what is inside an open window lies above it.
  for (const strato of [document.body, ...document.querySelectorAll('dialog[open]')]) {
    const lastra = document.createElement('div')
    lastra.className = 'scudo'
    // The pane keeps the focus where it is, and a touch that ends after the pane has gone doesn't become a click.
    for (const tocco of ['touchstart', 'mousedown']) lastra.addEventListener(tocco, (evento) => evento.preventDefault())
    strato.append(lastra)
    setTimeout(() => lastra.remove(), IN_VOLO)
  }
}
