import { globals } from '@/data/globals'
import { nelGuscio } from '@/device/guscio'
import { seguiRete, tipoRete } from '@/device/rete'
import { leggiIndirizzo } from '@/device/rootSrv'
import { provaConnessione, segnalaConnessione } from './connessione'

/** What a phone does before the first view: it listens to its network, and finds the server's address. */
export async function avviaTelefono() {
  void seguiRete((presente) => (presente ? provaConnessione() : segnalaConnessione('lost')))
  await leggiIndirizzo()
  // A browser got the client from a server, whose address is good until another one is set; the installed app has no such
  // address.
  if (!globals.AppNative.PathIsSet && nelGuscio()) {
    alert("Prego impostare il percorso del server.. dopo l'Ok premere il tasto Settings in basso a sinistra..")
  }
  void provaRete()
}

async function provaRete() {
  const tipo = await tipoRete()
  if (tipo === 'none' || tipo === 'unknown') segnalaConnessione('lost')
  else await provaConnessione()
}
