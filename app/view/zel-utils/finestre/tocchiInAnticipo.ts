import { finestre } from '@/std/finestre'
import { messaggi } from '@/std/messaggi'
import { coda, libero, PERSO, prosegui, scarta, siAttende, sotto, type Tocco } from './inAnticipo'
import { DITO } from './scudo'

const COMANDO = 'a, label, :enabled'

/** Where a finger or the mouse went down; `attende` is the tap if it has to wait. */
let premuto = { x: 0, y: 0, attende: null as Tocco | null }

/** Like `sotto`, but also finds controls that are disabled now. */
function inVista(x: number, y: number) {
  const fermi = [...document.querySelectorAll<HTMLElement>('[inert]')]
  const mostra = (si: boolean) => {
    document.documentElement.toggleAttribute('data-in-vista', si)
    for (const uno of fermi) uno.inert = !si
  }
  mostra(true)
  const controllo = sotto(x, y)
  mostra(false)
  return controllo
}

/** The tap at a point if it has to wait, because its control is disabled now, or other steps are waiting already; otherwise null. */
function inAttesa(x: number, y: number): Tocco | null {
  if (finestre.aperte || !siAttende()) return null
  const controllo = inVista(x, y)
  if (!controllo || (!coda.length && libero(controllo))) return null
  const { top } = controllo.getBoundingClientRect()
  return { controllo, x, y, top, dove: controllo.parentElement, testo: controllo.textContent }
}

function preme({ clientX: x, clientY: y }: PointerEvent) {
  premuto = { x, y, attende: inAttesa(x, y) }
}

function lascia({ isPrimary, button, clientX: x, clientY: y, target }: PointerEvent) {
  const { attende } = premuto
  if (!isPrimary || button || Math.hypot(x - premuto.x, y - premuto.y) >= DITO) return
  if (!attende) {
    const dove = target as Element
    // A tap beside all controls keeps the queue, and so does one that closes a message.
    if (!messaggi.scatola && dove.closest(COMANDO)) scarta()
    // Beside an open message: the tap was meant for the page that the message covers.
    if (dove.matches('.scatola')) coda.push(PERSO)
    return
  }
  const prima = coda.at(-1)
  // Impatient users tap the same control several times, but mean it once.
  if (typeof prima === 'object' && prima.controllo === attende.controllo) return
  coda.push(attende)
  attende.controllo.setAttribute('data-preso', '')
  setTimeout(prosegui)
}

/**
 * Stops clicks in a disabled page, and the click of a tap that is already in the queue: if a control becomes enabled between
 * press and release, some browsers fire a click and some don't.
 */
function clic(evento: MouseEvent) {
  const dove = evento.target as Element
  const fermo = dove.closest('.ferma') && !dove.matches('[type=search]')
  if (!fermo && !(premuto.attende && evento.isTrusted && evento.detail)) return
  evento.preventDefault()
  evento.stopPropagation()
}

window.addEventListener('pointerdown', preme, true)
// Not with `click`: Safari fires none for a tap that no element accepts.
window.addEventListener('pointerup', lascia, true)
window.addEventListener('click', clic, true)
