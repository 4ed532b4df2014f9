import { createApp, h, type VNode } from 'vue'
import { bloccato } from '@/std/attesa'
import { livelli } from '@/std/livelli'
import { selezionaOspite } from '@/view/generali/arch/listaUtenti/ospiti'
import LivelloApp from '@/view/generali/arch/mainApp/LivelloApp.vue'
import AvvisiDiPassaggio from '@/view/zel-utils/componenti/all/AvvisiDiPassaggio.vue'
import ScatolaMessaggi from '@/view/zel-utils/componenti/all/ScatolaMessaggi.vue'
import { creaOspiti } from './ospiti'
import type { Rete } from './rete'

/** The client's window on the pages that are open, without the home beneath them. */
const Finestra = () => [
  h(
    'main',
    { inert: bloccato.value },
    livelli.ordine
      .filter((livello) => livelli.pagine[livello])
      .map((livello): VNode => h(LivelloApp, { key: livello, livello, hidden: livello !== livelli.attivo })),
  ),
  h(ScatolaMessaggi),
  h(AvvisiDiPassaggio),
]

const TIPI = { INPUT: 1, SELECT: 1, TEXTAREA: 1 }
const RUOLI = new Set<string | null>(['radio', 'checkbox'])
const CONTROLLI = 'input, select, textarea, [role=radio], [role=checkbox]'

const tutti = <E extends HTMLElement>(selettore: string, radice: ParentNode = document) => [
  ...radice.querySelectorAll<E>(selettore),
]
const nascosto = (e: Element) =>
  e.hasAttribute('hidden') ||
  /display: ?none/.test(e.getAttribute('style') ?? '') ||
  (e.tagName === 'DIALOG' && !e.hasAttribute('open'))
const chiuso = (e: Element) => ['disabled', 'readonly', 'inert'].some((attributo) => e.hasAttribute(attributo))

function conAntenati(e: Element) {
  const antenati: Element[] = []
  for (let a: Element | null = e; a; a = a.parentElement) antenati.push(a)
  return antenati
}

const nome = (e: Element) => e.closest('[data-ref]')?.getAttribute('data-ref') ?? ''
const tenuto = (e: Element) =>
  e.matches('[role]') ? (e.getAttribute('aria-checked') === 'true' ? 'x' : '') : (e as HTMLInputElement).value

const OSPITI = creaOspiti(new Date())
/** Chooses a resident, as the lists do. */
export const scegli = (idRicovero: number) => selezionaOspite(OSPITI.find((ospite) => ospite.idRicovero === idRicovero)!)

/** Somebody in front of the client: what they see, and what they can touch. */
export class Utente {
  private readonly app = createApp({ render: Finestra })

  constructor(readonly rete: Rete) {
    this.app.mount(document.body.appendChild(document.createElement('div')))
  }

  /** Closes the window, once nothing is on its way any more. */
  async esce() {
    await this.rete.rilascia()
    this.app.unmount()
    document.body.replaceChildren()
  }

  /** The page line by line: its texts and buttons, and what the fields hold. What can't be used says so. */
  vede(): string[] {
    const righe: string[] = []
    const guarda = (nodo: Node, fermo: boolean) => {
      if (nodo.nodeType === Node.TEXT_NODE) {
        const testo = nodo.textContent!.trim()
        if (testo) righe.push(testo)
      }
      if (!(nodo instanceof HTMLElement) || nascosto(nodo)) return
      const qui = fermo || chiuso(nodo)
      const controllo = nodo.tagName in TIPI || RUOLI.has(nodo.getAttribute('role'))
      if (controllo || nodo.tagName === 'BUTTON')
        righe.push(
          [nome(nodo), nodo.getAttribute('aria-label'), controllo && `= ${tenuto(nodo)}`, qui && '(fermo)']
            .filter(Boolean)
            .join(' '),
        )
      if (nodo.tagName !== 'SELECT') nodo.childNodes.forEach((figlio) => guarda(figlio, qui))
    }
    guarda(document.querySelector('main')!, false)
    return righe
  }

  /** What the forms hold, whichever tab is open. */
  get valori(): string[] {
    const campi = new Map<string, string[]>()
    for (const e of tutti(`form :is(${CONTROLLI})`)) campi.set(nome(e), [...(campi.get(nome(e)) ?? []), tenuto(e)])
    return [...campi].map(([campo, tenuti]) => `${campo} = ${tenuti.join(' ')}`)
  }

  /** The fields that can be written into, also those of a tab that is not open. */
  get campi() {
    return tutti<HTMLInputElement>(`form .campo :is(${CONTROLLI})`).filter((e) => !conAntenati(e).some(chiuso))
  }

  /** A button by its name or its text, if a finger can reach it. */
  pulsante(quale: string) {
    const sopra = tutti('dialog[open]').at(-1)
    return tutti<HTMLButtonElement>('button', sopra).find(
      (b) =>
        (b.dataset.ref === quale || b.textContent?.trim() === quale) && !conAntenati(b).some((a) => nascosto(a) || chiuso(a)),
    )
  }

  /** Touches a button and waits for what comes of it; false when there is none to touch. */
  async tocca(quale: string) {
    const pulsante = this.pulsante(quale)
    pulsante?.click()
    await this.rete.quiete()
    return pulsante !== undefined
  }

  /** Goes on from the window on top, where there is one, by its main button. */
  async prosegue() {
    document.querySelector<HTMLElement>('dialog[open] footer .principale')?.click()
    await this.rete.quiete()
  }

  /** Chooses a resident from the list. */
  async sceglie(idRicovero: number) {
    const scelta = scegli(idRicovero)
    await this.rete.quiete()
    return scelta
  }

  /** Reads what the client has to say until nothing is left of it: boxes are closed, notices pass by. */
  async legge(): Promise<string> {
    const detto = tutti('.avvisi .avviso').map((avviso) => avviso.textContent)
    for (let scatola; (scatola = document.querySelector('[data-ref=MessageBox][open]')); await this.rete.quiete()) {
      detto.push(scatola.querySelector('.corpo')!.textContent)
      scatola.querySelector<HTMLElement>('footer button')!.click()
    }
    await this.rete.quiete(4000)
    return detto.join('\n').trim()
  }

  /** Writes into a field by its name, or takes the answer with that text. */
  async risponde(campo: string, valore: string) {
    const suoi = this.campi.filter((e) => nome(e) === campo)
    const scelto = suoi.find((e) => !e.matches('[role]') || e.textContent.includes(valore))
    if (!scelto) throw new Error(`Nowhere to answer "${valore}" to "${campo}"`)
    await this.scrive(scelto, valore)
  }

  async scrive(campo: HTMLInputElement, valore: string) {
    if (campo.matches('[role]')) campo.click()
    else {
      campo.value = valore
      campo.dispatchEvent(
        new Event(campo.matches('select, [type=date], [type=time], [type=datetime-local]') ? 'change' : 'input'),
      )
    }
    campo.dispatchEvent(new Event('focusout', { bubbles: true }))
    await this.rete.quiete()
  }
}
