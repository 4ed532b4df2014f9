import { ref } from 'vue'

/** Whoever has read the size of the screen reads it again: one that folds becomes a tablet, and a phone again. */
const cambi = ref(0)
addEventListener('resize', () => cambi.value++)

/** A phone, whichever way it is held: its screen is too small for a chart. */
export function suTelefono() {
  void cambi.value
  return Math.min(screen.width, screen.height) < 600
}
