import { rm } from 'node:fs/promises'
import { costruisci } from './costruisci.mjs'

/** Builds client and server for the browser tests, and deletes them afterwards. */
export default async function preparaE2e() {
  const cartella = `${process.env.CARTELLA_E2E}/build`
  await costruisci(cartella)
  return () => rm(cartella, { recursive: true })
}
