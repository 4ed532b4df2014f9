import { expect, vi, type TestContext } from 'vitest'
import { livelli } from '@/std/livelli'
import { ADELINA, apriPagina, BRUNO, PER_SALVARE, type PaginaDaAprire } from '../pagine'
import { regolare } from '../rete'
import type { Campo } from '../schermata'
import type { Utente } from '../utente'
import { differenze, GUASTI, NESSUNO, riprova, type Guasto } from './guasti'

const NOTA = 'Ha dormito bene'
const QUANDO: Record<string, string> = { date: '2026-03-10', time: '08:00', 'datetime-local': '2026-03-10T08:00' }

const vuoto = ({ controlli }: Campo) => controlli.every(({ tenuto }) => !tenuto)
const libero = ({ controlli: [primo] }: Campo) =>
  ['text', 'textarea'].includes(primo!.elemento.type) && !primo!.elemento.inputMode

function risposta({ controlli: [primo] }: Campo) {
  const { elemento, scelta } = primo!
  if (scelta || elemento.type === 'button') return ''
  if (elemento instanceof HTMLSelectElement) return elemento.options[1]?.text ?? ''
  return QUANDO[elemento.type] ?? (elemento.inputMode ? '1' : NOTA)
}

/** Fills in what the forms ask for, and a note. */
async function compila(utente: Utente, risposte: Record<string, string> = {}) {
  const daScrivere = () => utente.vede().campi.filter(({ aperto }) => aperto)
  const scrive = async (campi: [Campo, string][]) => {
    for (const [campo, valore] of campi) utente.scrive(campo, valore)
    await utente.rete.quiete()
  }
  for (const [nome, valore] of Object.entries(risposte)) {
    const campo = daScrivere().find((c) => c.nome === nome)
    if (!campo) throw new Error(`No field "${nome}" to write into`)
    await scrive([[campo, valore]])
  }
  // An answer may bring up further fields to fill in.
  for (let giri = 0, mancanti; (mancanti = daScrivere().filter((c) => c.cornice.obbligatoria && vuoto(c))).length; giri++) {
    if (giri > 9) throw new Error(`Nothing can be written into "${mancanti.map(({ nome }) => nome).join('", "')}"`)
    await scrive(mancanti.map((campo) => [campo, risposta(campo)]))
  }
  const vuoti = daScrivere().filter(vuoto)
  const nota = vuoti.find(libero)
  if (nota) return scrive([[nota, NOTA]])
  // Nothing is saved that nobody wrote.
  if (vuoti[0] && vuoti.length === daScrivere().length) await scrive([[vuoti[0], risposta(vuoti[0])]])
}

/** Where nothing can be written yet, a picture waits for its mark. */
async function segna(utente: Utente) {
  if (utente.vede().campi.some(({ aperto }) => aperto)) return
  const invio = new KeyboardEvent('keydown', { key: 'Enter' })
  document.querySelector('main > :not([hidden]) [role=application]')?.dispatchEvent(invio)
  await utente.rete.quiete()
  await utente.legge()
}

type Esito = 'saved' | 'annulled'

/** One registration after the other is written and annulled on a page, each time with another failure. */
class Scrittura {
  private utente?: Utente
  private ospite = BRUNO
  private ora = 10
  private guasto = NESSUNO
  /** How it ends without a failure. */
  private readonly attesi: Partial<Record<Esito, { detto: string; righe: string[] }>> = {}

  constructor(private readonly pagina: PaginaDaAprire) {}

  async chiudi() {
    await this.utente?.esce()
    this.utente = undefined
  }

  /** The page shows a resident's registrations, under their header: there must be somebody who may have a new one. */
  get conTestata() {
    return !this.pagina.tocchi && document.querySelector('[data-ref=ContainerTestata]') !== null
  }
  private get scrivibile() {
    const vista = this.utente?.vede()
    if (!vista || vista.pulsante('BtnNuovo')) return Boolean(vista)
    return (this.pagina.tocchi || this.pagina.zelConfig.tipo === 2) && vista.campi.some(({ aperto }) => aperto)
  }

  /** Brings up the page where a new registration can be written, for a resident who may have one; false when nobody may. */
  async pronta() {
    // Another screen's page may have gone back to it.
    if (this.scrivibile && !this.pagina.tocchi) return true
    await this.chiudi()
    this.utente = await apriPagina(this.pagina, this.ospite)
    while (!this.scrivibile && this.ospite < BRUNO + 12) await this.utente.sceglie(++this.ospite)
    return this.scrivibile
  }
  private attendi<T>(valore: T, cosa: string) {
    return expect.soft(valore, `${this.guasto.nome}: ${cosa}`)
  }

  /** Lets the failure fall on a request: the first that writes, or the very first. */
  private guasta(soloScritte: boolean) {
    const { rete } = this.utente!
    const { strada, poi = regolare } = this.guasto
    let passata = false
    rete.strada = (procedi, richiesta) => {
      if (passata) return poi(procedi, richiesta, rete)
      passata = richiesta.scrive || !soloScritte
      return (passata ? strada : regolare)(procedi, richiesta, rete)
    }
  }

  private deveRipetere(esito: Esito, detto: string) {
    this.attendi(detto, 'what the user is told').not.toBe('')
    this.attendi(detto, 'what the user is told').not.toBe(this.attesi[esito]?.detto)
  }

  /** Whatever went wrong, in the end the page shows the same, and nobody is alarmed by what they need not do. */
  private async controlla(esito: Esito, detto: string) {
    const utente = this.utente!
    await riprova(utente)
    // Nothing of the invented past is of such a minute.
    const adesso = new RegExp(`${this.ora}:4[1-4]`)
    const righe = utente.vede().righe.map((riga) => riga.replace(adesso, 'hh:mm'))
    const atteso = (this.attesi[esito] ??= { detto, righe })
    if (!this.guasto.daRipetere) this.attendi(detto, 'what the user is told').toBe(atteso.detto)
    this.attendi(differenze(atteso.righe, righe), `the page once it is ${esito}`).toEqual([])
  }

  /** False when what is new is written on a page of its own. */
  async prova(guasto: Guasto) {
    this.guasto = guasto
    const utente = this.utente!
    const { rete } = utente
    vi.setSystemTime(new Date(2026, 2, 10, ++this.ora, 41))
    const { attivo } = livelli
    await utente.tocca('BtnNuovo')
    // What kind of thing it is may have to be chosen first.
    document.querySelector<HTMLElement>('body > div > dialog li > button')?.click()
    await rete.quiete()
    if (livelli.attivo !== attivo) return false
    await segna(utente)
    await compila(utente, PER_SALVARE[this.pagina.videata])
    rete.scritte = []

    this.guasta(true)
    const valori = await this.conferma()
    if (rete.trattiene) {
      // An impatient finger changes nothing, whether it confirms again or goes on to another resident.
      await this.conferma()
      await utente.sceglie(ADELINA)
      await utente.legge()
      await rete.rilascia()
    }
    let detto = await utente.legge()
    if (guasto.daRipetere) {
      this.deveRipetere('saved', detto)
      this.attendi(differenze(valori, utente.vede().valori), 'what was typed').toEqual([])
      await this.conferma()
      detto = await utente.legge()
    }
    // An entry that is about no resident names none.
    const inviate = rete.scritte.map(({ corpo }) => (corpo.consegna ?? corpo.test ?? corpo) as typeof corpo)
    const create = inviate.filter(({ id }) => !(Number(id) > 0)).map(({ idRicovero = this.ospite }) => idRicovero)
    this.attendi(create, `for whom something was created, when the user was told "${detto}"`).toEqual([this.ospite])
    await this.controlla('saved', detto)
    if (guasto.soloSalva) this.guasto = NESSUNO
    await this.annulla()
    return true
  }

  /** What was written may stand in a window, which is confirmed by itself or leads back to the page. Gives what was confirmed. */
  private async conferma() {
    const utente = this.utente!
    const { rete } = utente
    const { valori } = utente.vede()
    rete.chieste = []
    await utente.prosegue()
    if (rete.chieste.some(({ scrive }) => scrive)) return valori
    const rimasti = utente.vede().valori
    await utente.tocca('BtnConferma')
    return rimasti
  }

  private async annulla() {
    const utente = this.utente!
    async function chiede() {
      await utente.tocca('BtnMore')
      if (await utente.tocca('BtnAnnulla')) return true
      await utente.tocca('BtnMore')
      return false
    }
    // A second one on the same day may be another thing to the server: the next one meets none.
    if (this.pagina.tocchi || !(await chiede())) return this.chiudi()
    this.guasta(false)
    await utente.accetta()
    await utente.rete.rilascia()
    const detto = await utente.legge()
    if (this.guasto.daRipetere) {
      this.deveRipetere('annulled', detto)
      if (await chiede()) await utente.legge()
    }
    await this.controlla('annulled', detto)
  }
}

/** Writes, saves and annuls on a page while the decisive request fails. */
export async function provaScrittura(pagina: PaginaDaAprire, { task, skip }: TestContext) {
  const errori = () => task.result?.errors?.length ?? 0
  const scrittura = new Scrittura(pagina)
  try {
    for (const guasto of [NESSUNO, ...GUASTI]) {
      if (!(await scrittura.pronta())) {
        expect(scrittura.conTestata, 'registrations that nobody may write').toBe(false)
        skip('there is nothing to write')
      }
      const prima = errori()
      if (!(await scrittura.prova(guasto))) skip('what is new is written on a page of its own')
      if (errori() === prima) continue
      // Without an undisturbed one there is nothing to compare with; after any other the next begins anew.
      if (guasto === NESSUNO) return
      await scrittura.chiudi()
    }
  } finally {
    await scrittura.chiudi()
  }
}
