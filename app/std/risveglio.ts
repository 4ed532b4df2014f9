import { onScopeDispose } from 'vue'

/** Runs whenever the device wakes, or the user comes back to the program: what stands on screen may be hours old. */
export function alRisveglio(passo: () => void) {
  const guarda = () => document.visibilityState === 'visible' && passo()
  document.addEventListener('visibilitychange', guarda)
  onScopeDispose(() => document.removeEventListener('visibilitychange', guarda))
}
