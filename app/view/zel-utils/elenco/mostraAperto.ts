const osservatore = new ResizeObserver(([voce]) => voce!.target.scrollIntoView({ block: 'nearest' }))
for (const gesto of ['pointerdown', 'wheel', 'keydown']) window.addEventListener(gesto, () => osservatore.disconnect(), true)

/**
 * What a tap unfolds comes into sight, also what of it arrives later: near the foot of the screen nobody would see that it has
 * opened. The next touch ends that.
 */
export const mostraAperto = (elemento: Element) => osservatore.observe(elemento)
