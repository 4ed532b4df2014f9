import { ref } from 'vue'

/** Changes with the size of the window, so that whoever has asked `suTelefono` asks again. */
const cambi = ref(0)
addEventListener('resize', () => cambi.value++)

/** Any narrower, and a list beside the screen would break the names of drugs into pieces. */
const STRETTA = '(width < 720px)'

/**
 * Whether there is no more room than on a phone, whichever way that is held. The height of the window doesn't count, because a
 * keyboard on the screen takes some of it away.
 */
export function suTelefono() {
  void cambi.value
  return matchMedia(STRETTA).matches || Math.min(screen.width, screen.height) < 600
}
