/** True in the installed app, whose bridge is on the page before any script; a browser has none, on a phone either. */
export const nelGuscio = () =>
  (globalThis as { Capacitor?: { isNativePlatform?(): boolean } }).Capacitor?.isNativePlatform?.() ?? false
