import { globals } from '@/data/globals'
import { conToken } from '@/data/sessione'
import { nelGuscio } from '@/device/guscio'
import { seguiRete, tipoRete } from '@/device/rete'
import { leggiIndirizzo } from '@/device/rootSrv'
import { chiudiApp, suTastoIndietro } from '@/device/tastoIndietro'
import { bloccato } from './attesa'
import { provaConnessione, segnalaConnessione } from './connessione'
import { logout } from './logout'
import { nonSalvato } from './nonSalvato'
import { riaccesso } from './riaccesso'

/** What a phone does before the first view: it listens to its back button and network, and finds the server's address. */
export async function avviaTelefono() {
  void suTastoIndietro(chiediUscita)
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

const inSessione = () => conToken() || localStorage.getItem('zelLogoutEseguito') === 'F'

/** The back button never moves between screens: it only offers to quit, and never while a request must not be crossed. */
async function chiediUscita() {
  if (bloccato.value || riaccesso.rispondi) return
  const perdita = nonSalvato.value ? 'Quello che non è ancora salvato andrà perduto.\n' : ''
  if (!confirm(`${perdita}Confermare uscita dall'app?`)) return
  if (!inSessione() || (await logout())) await chiudiApp()
}
