/** A screen that wants the wristbands read while it is open. */
export interface LettoreNfc {
  scanNfc(braccialetto: string): void
}

const lettori: LettoreNfc[] = []

/**
 * Sends the wristbands that are read to a screen, the last one to ask. The returned function ends that, and the screen before
 * it gets them again.
 */
export function registra(nuovo: LettoreNfc) {
  lettori.push(nuovo)
  return () => {
    if (lettori.includes(nuovo)) lettori.splice(lettori.indexOf(nuovo), 1)
  }
}

/** The text of a wristband: the first four bytes of its id, which may be signed, last first. */
export const bytesToHexString = (id: readonly number[]) =>
  id
    .slice(0, 4)
    .map((byte) => (byte & 0xff).toString(16).padStart(2, '0'))
    .reverse()
    .join('')
    .toUpperCase()

/** A wristband that no screen waits for is dropped. */
export const smistaTag = (id: readonly number[]) => lettori.at(-1)?.scanNfc(bytesToHexString(id))
