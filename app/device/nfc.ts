import { nelGuscio } from './guscio'

/** Hands on the id of every tag that the phone reads from now on; false when it reads none. */
export async function leggiTag(letto: (id: readonly number[]) => void): Promise<boolean> {
  if (!nelGuscio()) return false
  const { CapacitorNfc } = await import('@capgo/capacitor-nfc')
  await CapacitorNfc.addListener('nfcEvent', ({ tag }) => tag.id && letto(tag.id))
  const { status } = await CapacitorNfc.getStatus()
  if (status === 'NO_NFC' || status === 'NFC_DISABLED') return false
  await CapacitorNfc.startScanning({ invalidateAfterFirstRead: false })
  return true
}
