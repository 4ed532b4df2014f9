import type { Campo } from '../schermata'
import type { Utente } from '../utente'

/** Takes more than a moment to type. */
export const NOTA = 'Ha dormito bene fino alle cinque, poi ha chiesto di alzarsi'
const QUANDO: Record<string, string> = { date: '2026-03-10', time: '08:00', 'datetime-local': '2026-03-10T08:00' }

/** Fields whose answers stand in a window, and those that only look for something. */
const ALTROVE = ['button', 'search']

const vuoto = ({ controlli }: Campo) => controlli.every(({ tenuto }) => !tenuto)
const libero = ({ controlli: [primo] }: Campo) =>
  ['text', 'textarea'].includes(primo!.elemento.type) && !primo!.elemento.inputMode

function risposta({ controlli: [primo] }: Campo) {
  const { elemento, scelta } = primo!
  if (scelta || elemento.type === 'button') return ''
  if (elemento instanceof HTMLSelectElement) return elemento.options[1]?.text ?? ''
  return QUANDO[elemento.type] ?? (elemento.inputMode ? '1' : NOTA)
}

/** It is in sight, and takes another value at one touch. */
export const correggibile = ({ aperto, nascosto, controlli }: Campo) =>
  aperto &&
  !nascosto &&
  controlli.some(({ scelta, tenuto, elemento: { type } }) => (scelta ? !tenuto : !ALTROVE.includes(type) && !(type in QUANDO)))

function diversa(campo: Campo) {
  const { elemento, tenuto } = campo.controlli[0]!
  if (elemento instanceof HTMLSelectElement)
    return [...elemento.options].find(({ text, value }) => text && value !== tenuto)?.text ?? ''
  return libero(campo) ? `${tenuto} (corretto)`.trim() : String(Number(tenuto) + 1)
}

const aperti = (utente: Utente) => utente.vede().campi.filter(({ aperto }) => aperto)

async function scrive(utente: Utente, campi: [Campo, string][]) {
  for (const [campo, valore] of campi) utente.scrive(campo, valore)
  await utente.rete.quiete()
}

/** Fills in what the forms insist on: an answer may bring up further fields. */
async function completa(utente: Utente) {
  for (let giri = 0, mancanti; (mancanti = aperti(utente).filter((c) => c.cornice.obbligatoria && vuoto(c))).length; giri++) {
    if (giri > 9) throw new Error(`Nothing can be written into "${mancanti.map(({ nome }) => nome).join('", "')}"`)
    await scrive(
      utente,
      mancanti.map((campo) => [campo, risposta(campo)]),
    )
  }
}

/** Fills in what the forms ask for, and a note. */
export async function compila(utente: Utente, risposte: Record<string, string> = {}) {
  for (const [nome, valore] of Object.entries(risposte)) {
    const campo = aperti(utente).find((c) => c.nome === nome)
    if (!campo) throw new Error(`No field "${nome}" to write into`)
    await scrive(utente, [[campo, valore]])
  }
  await completa(utente)
  const tutti = aperti(utente)
  const vuoti = tutti.filter(vuoto)
  const nota = vuoti.find(libero)
  if (nota) return scrive(utente, [[nota, NOTA]])
  // Nothing is saved that nobody wrote.
  if (vuoti[0] && vuoti.length === tutti.length) await scrive(utente, [[vuoti[0], risposta(vuoti[0])]])
}

/** Where nothing can be written yet, a picture waits for its mark. */
export async function segna(utente: Utente) {
  if (utente.vede().campi.some(({ aperto }) => aperto)) return
  const invio = new KeyboardEvent('keydown', { key: 'Enter' })
  document.querySelector('main > :not([hidden]) [role=application]')?.dispatchEvent(invio)
  await utente.rete.quiete()
  await utente.legge()
}

/** Gives a field of the forms another value, which is answered as it is shown; nothing where one touch is not enough. */
export async function cambia(utente: Utente, nome: string) {
  const mostrato = () => utente.vede().valori.find((valore) => valore.startsWith(`${nome} = `))
  const campo = aperti(utente).find((c) => c.nome === nome)
  const prima = mostrato()
  if (!campo || !correggibile(campo)) return undefined
  const altra = campo.controlli.find(({ scelta, tenuto }) => scelta && !tenuto)
  if (altra) utente.scrive({ ...campo, controlli: [altra] }, '')
  else utente.scrive(campo, diversa(campo))
  await utente.rete.quiete()
  await completa(utente)
  const adesso = mostrato()
  return adesso === prima ? undefined : adesso
}
