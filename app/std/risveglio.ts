import { onScopeDispose } from 'vue'

/**
 * Runs whenever the device wakes, or the user comes back to the program: what stands on screen may be hours old. A device that wakes
 * before its network waits for that one.
 */
export function alRisveglio(passo: () => void) {
  const guarda = () => document.visibilityState === 'visible' && navigator.onLine && passo()
  document.addEventListener('visibilitychange', guarda)
  window.addEventListener('online', guarda)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', guarda)
    window.removeEventListener('online', guarda)
  })
}
