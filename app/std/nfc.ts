/** A screen that wants the wristbands read while it is open. */
export interface LettoreNfc {
  scanNfc(braccialetto: string): void
}

let lettore: LettoreNfc | undefined

/** Sends the wristbands to a screen, the last one to ask; the answer ends it, unless another screen has asked since. */
export function registra(nuovo: LettoreNfc) {
  lettore = nuovo
  return () => {
    if (lettore === nuovo) lettore = undefined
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
export const smistaTag = (id: readonly number[]) => lettore?.scanNfc(bytesToHexString(id))
