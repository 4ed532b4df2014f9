import { rm } from 'node:fs/promises'
import { costruisci } from './costruisci.mjs'

/** Builds what the browser tests run against, and clears it away after them. */
export default async function preparaE2e() {
  const cartella = `${process.env.CARTELLA_E2E}/build`
  await costruisci(cartella)
  return () => rm(cartella, { recursive: true })
}
