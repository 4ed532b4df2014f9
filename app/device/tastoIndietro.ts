import { nelGuscio } from './guscio'

// Gives the module, not its plug-in: the plug-in answers to any method name, `then` included, so a promise would wait for it.
const plugin = () => import('@capacitor/app')

/** Runs in place of what the back button would do. */
export async function suTastoIndietro(passo: () => void) {
  if (nelGuscio()) await (await plugin()).App.addListener('backButton', passo)
  else trattieni(passo)
}

export async function chiudiApp() {
  if (nelGuscio()) await (await plugin()).App.exitApp()
  else history.go(-2)
}

const GUARDIA = 'guardia'

/** In a browser the button leaves the page, and an entry with it: a second history entry takes the tap instead. */
function trattieni(passo: () => void) {
  // Browsers skip an entry that was left without a touch: it is added at a touch, and gone back to rather than added anew.
  window.addEventListener('click', () => history.state === GUARDIA || history.pushState(GUARDIA, ''), true)
  window.addEventListener('popstate', () => (history.state === GUARDIA ? passo() : history.forward()))
}
