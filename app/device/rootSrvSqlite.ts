import { CapacitorSQLite, SQLiteConnection } from '@capacitor-community/sqlite'
import type { TabellaRootSrv } from './rootSrv'

export async function apri(): Promise<TabellaRootSrv> {
  const sqlite = new SQLiteConnection(CapacitorSQLite)
  // A reload of the page leaves its connection open in the app, which would refuse a second one: this closes it.
  await sqlite.checkConnectionsConsistency()
  const db = await sqlite.createConnection('DB_ROOT_SVR', false, 'no-encryption', 1, false)
  await db.open()
  await db.execute('CREATE TABLE IF NOT EXISTS tbl_root_srv (id integer primary key, root_srv text)')
  return {
    prima: async () => (await db.query('SELECT * FROM tbl_root_srv ORDER BY id ASC LIMIT 1;')).values?.[0],
    inserisci: async (indirizzo) => {
      await db.run('INSERT INTO tbl_root_srv (root_srv) VALUES (?)', [indirizzo])
    },
    aggiorna: async ({ id, root_srv }) => {
      await db.run('UPDATE tbl_root_srv SET root_srv = ? WHERE id = ?;', [root_srv, id])
    },
  }
}
