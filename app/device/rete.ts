import { nelGuscio } from './guscio'

type TipoRete = 'none' | 'unknown' | 'ethernet' | 'cellular' | 'wifi'

// Gives the module, not its plug-in: the plug-in answers to any method name, `then` included, so a promise would wait for it.
const plugin = () => import('@capacitor/network')

/** The network in use; a phone's browser only knows whether there is one. */
export async function tipoRete(): Promise<TipoRete> {
  if (!nelGuscio()) return navigator.onLine ? 'wifi' : 'none'
  const { connected, connectionType } = await (await plugin()).Network.getStatus()
  // The plug-in has no word for a cable: it tells one as a working network of no known type.
  return connected && connectionType === 'unknown' ? 'ethernet' : connectionType
}

/** Tells every time that the phone loses the network or finds it again. */
export async function seguiRete(cambio: (presente: boolean) => void) {
  if (!nelGuscio()) {
    window.addEventListener('offline', () => cambio(false))
    window.addEventListener('online', () => cambio(true))
    return
  }
  const { Network } = await plugin()
  let presente = (await tipoRete()) !== 'none'
  // The plug-in reports each change of signal strength too. A ward's network without internet counts as "not connected"
  // for the phone, while the server is well in reach: only the type tells whether there is a network.
  await Network.addListener('networkStatusChange', ({ connectionType }) => {
    if (presente === (connectionType !== 'none')) return
    presente = !presente
    cambio(presente)
  })
}
