import { globals } from '@/data/globals'
import { nelGuscio } from './guscio'
import * as indexedDb from './rootSrvIndexedDb'

export interface RigaRootSrv {
  id: number
  root_srv: string
}

/** The table that keeps the server's address on a phone, across restarts and logouts. */
export interface TabellaRootSrv {
  conta(): Promise<number>
  /** The row in use is the one with the lowest id. */
  prima(): Promise<RigaRootSrv | undefined>
  inserisci(indirizzo: string): Promise<void>
  aggiorna(riga: RigaRootSrv): Promise<void>
}

let tabella: TabellaRootSrv

/** Tells a failure of the database, and stops whatever was waiting for the step. */
function GestErrorNativeFn(errore: unknown): never {
  alert(`ERROR: ${errore instanceof Error ? errore.message : errore}`)
  throw errore
}

const apri = async () => (nelGuscio() ? await import('./rootSrvSqlite') : indexedDb).apri()

/** Opens the table, made when missing; every other step needs it. */
export async function CreaTableRootSrv() {
  tabella = await apri().catch(GestErrorNativeFn)
}

export async function ContaRecDbRoot() {
  globals.AppNative.PathIsSet = (await tabella.conta().catch(GestErrorNativeFn)) > 0
}

export async function LeggiTblRoot() {
  const riga = await tabella.prima().catch(GestErrorNativeFn)
  if (!riga) return GestErrorNativeFn(new Error('nessun percorso del server memorizzato'))
  globals.PathWebService = riga.root_srv
  globals.AppNative.IDPathWS = riga.id
}

export async function InsertRecTblRoot(indirizzo: string) {
  await tabella.inserisci(indirizzo).catch(GestErrorNativeFn)
  globals.AppNative.PathIsSet = true
}

export const UpdateRecTblRoot = (indirizzo: string) =>
  tabella.aggiorna({ id: globals.AppNative.IDPathWS, root_srv: indirizzo }).catch(GestErrorNativeFn)
