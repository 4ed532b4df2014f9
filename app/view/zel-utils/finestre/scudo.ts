/** Nobody looks at the screen between two taps on one spot that follow each other faster than this, in milliseconds. */
const SENZA_GUARDARE = 300
/** Whoever goes on tapping for longer than this means it. */
const INSISTE = 1000
/** How far apart, in pixels, they may be. */
const DITO = 24

/** The command under a finger as it looks now: what would take back what it has just done is another one. */
const comando = ({ target }: Event) => (target as Element).closest('a, button, label, input, select, textarea')?.outerHTML

let primo = { x: 0, y: 0, inizio: -Infinity, quando: -Infinity, che: '' as string | undefined }

/**
 * The second tap of a double one is for what the first one touched. Where that has opened or closed something, an answer may lie
 * there by now, which nobody has meant to choose: such a tap reaches nothing.
 */
window.addEventListener(
  'click',
  (evento) => {
    const { detail, clientX: x, clientY: y, timeStamp: quando } = evento
    // Keys make clicks without a count, and a label one more for its field.
    if (!detail || quando === primo.quando) return
    const vicino = Math.hypot(x - primo.x, y - primo.y) < DITO
    if (!vicino || quando - primo.quando > SENZA_GUARDARE || quando - primo.inizio > INSISTE)
      primo = { x, y, inizio: quando, quando, che: comando(evento) }
    else if (comando(evento) === primo.che) primo.quando = quando
    else {
      primo.quando = quando
      evento.preventDefault()
      evento.stopPropagation()
    }
  },
  true,
)
