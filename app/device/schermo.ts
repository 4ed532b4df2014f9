import { ref } from 'vue'

/** Grows when the screen changes, so that its size is read again: a foldable phone becomes a tablet, and a phone again. */
const cambi = ref(0)
addEventListener('resize', () => cambi.value++)

/** A phone, whichever way it is held: its screen is too small for a chart. */
export function suTelefono() {
  void cambi.value
  return Math.min(screen.width, screen.height) < 600
}
