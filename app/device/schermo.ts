import { ref } from 'vue'

/** Whoever has read the size of the window reads it again: one that is made narrower becomes a phone's, and a tablet's again. */
const cambi = ref(0)
addEventListener('resize', () => cambi.value++)

/** Any narrower, and a list beside the screen would break the names of drugs into pieces. */
const STRETTA = '(width < 720px)'

/**
 * There is no more room than on a phone, whichever way that is held. The height of the window doesn't count: a keyboard on
 * the screen takes it away.
 */
export function suTelefono() {
  void cambi.value
  return matchMedia(STRETTA).matches || Math.min(screen.width, screen.height) < 600
}
