import { globals } from '@/data/globals'
import { nelGuscio } from './guscio'
import * as indexedDb from './rootSrvIndexedDb'

export interface RigaRootSrv {
  id: number
  root_srv: string
}

/** The table that keeps the server's address on a phone, across restarts and logouts. */
export interface TabellaRootSrv {
  /** The row in use is the one with the lowest id. */
  prima(): Promise<RigaRootSrv | undefined>
  inserisci(indirizzo: string): Promise<void>
  aggiorna(riga: RigaRootSrv): Promise<void>
}

let tabella: TabellaRootSrv | undefined

/** Tells a failure of the database, and stops whatever was waiting for the step. */
function fallita(errore: unknown): never {
  alert(`ERROR: ${errore instanceof Error ? errore.message : errore}`)
  throw errore
}

const apri = async () => (nelGuscio() ? await import('./rootSrvSqlite') : indexedDb).apri()

/** Takes over the address that the phone has stored, if there is any. */
export async function leggiIndirizzo() {
  tabella ??= await apri().catch(fallita)
  const riga = await tabella.prima().catch(fallita)
  globals.AppNative.PathIsSet = riga !== undefined
  if (!riga) return
  globals.PathWebService = riga.root_srv
  globals.AppNative.IDPathWS = riga.id
}

/** Stores an address in place of the former one, and takes it over. */
export async function salvaIndirizzo(indirizzo: string) {
  const { PathIsSet, IDPathWS } = globals.AppNative
  const scrive = PathIsSet ? tabella!.aggiorna({ id: IDPathWS, root_srv: indirizzo }) : tabella!.inserisci(indirizzo)
  await scrive.catch(fallita)
  await leggiIndirizzo()
}
