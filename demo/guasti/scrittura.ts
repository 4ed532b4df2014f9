import { expect, vi } from 'vitest'
import type { PerSalvare } from '../motore'
import { ADELINA, apriPagina, BRUNO, type PaginaDaAprire } from '../pagine'
import { regolare } from '../rete'
import type { Utente } from '../utente'
import { differenze, riprova, type Guasto } from './guasti'

const ARGOMENTI = import.meta.glob<{ perSalvare?: PerSalvare }>('../servizi/*.ts', { eager: true })
const PER_SALVARE: PerSalvare = Object.assign({}, ...Object.values(ARGOMENTI).map(({ perSalvare }) => perSalvare))

const vuoto = (campo: HTMLInputElement) =>
  campo.matches('[role]') ? !campo.closest('.campo')!.querySelector('[aria-checked=true]') : !campo.value
const obbligatorio = (campo: HTMLInputElement) =>
  Boolean(campo.closest('[aria-required=true]') ?? campo.closest('.campo')!.querySelector('.obbligo'))

const NOTA = 'Ha dormito bene'
const QUANDO: Record<string, string> = { date: '2026-03-10', time: '08:00', 'datetime-local': '2026-03-10T08:00' }
const risposta = (campo: HTMLInputElement | HTMLSelectElement) =>
  campo instanceof HTMLSelectElement ? (campo.options[1]?.value ?? '') : (QUANDO[campo.type] ?? (campo.inputMode ? '1' : NOTA))

/** Fills in what the form asks for, and a note. */
async function compila(utente: Utente, risposte: Record<string, string> = {}) {
  for (const [campo, valore] of Object.entries(risposte)) await utente.risponde(campo, valore)
  for (let campo; (campo = utente.campi.find((c) => obbligatorio(c) && vuoto(c)));) await utente.scrive(campo, risposta(campo))
  const nota = utente.campi.find((campo) => campo.matches('textarea, input:not([type], [inputmode])') && vuoto(campo))
  if (nota) await utente.scrive(nota, NOTA)
  // Some of it may be asked in a window of its own.
  await utente.prosegue()
}

type Esito = 'saved' | 'annulled'

/** A page where one registration after the other is written and annulled, each time with another failure. */
export class Scrittura {
  private utente?: Utente
  private ospite = BRUNO
  private ora = 10
  /** How it ends without a failure. */
  private readonly attesi: Partial<Record<Esito, { detto: string; righe: string[] }>> = {}

  constructor(private readonly pagina: PaginaDaAprire) {}

  async chiudi() {
    await this.utente?.esce()
    this.utente = undefined
  }

  private get scrivibile() {
    const { utente, pagina } = this
    return utente?.pulsante('BtnNuovo') || (pagina.zelConfig.tipo === 2 && utente?.campi.length)
  }

  /** The page where a new registration can be written, for a resident who may have one; nothing when there is nothing to write. */
  private async pronta() {
    if (!this.scrivibile) {
      await this.chiudi()
      this.utente = await apriPagina(this.pagina, this.ospite)
      // The first one again: some pages have their residents chosen on them.
      for (let chi = this.ospite; !this.scrivibile && chi < BRUNO + 12; chi++) await this.utente.sceglie((this.ospite = chi))
    }
    if (this.scrivibile) return this.utente
    expect(document.querySelectorAll('[data-ref=ContainerTestata]').length, 'registrations that nobody may write').toBe(0)
    return undefined
  }

  /** Lets a failure fall on a request: the first that writes, or the very first. */
  private guasta({ strada, poi = regolare }: Guasto, soloScritte: boolean) {
    const { rete } = this.utente!
    let passata = false
    rete.strada = (procedi, richiesta) => {
      if (passata) return poi(procedi, richiesta, rete)
      passata = richiesta.scrive || !soloScritte
      return (passata ? strada : regolare)(procedi, richiesta, rete)
    }
  }

  private deveRipetere(esito: Esito, detto: string) {
    expect(detto, 'what the user is told').not.toBe('')
    expect(detto, 'what the user is told').not.toBe(this.attesi[esito]?.detto)
  }

  /** Whatever went wrong, in the end the page shows the same, and nobody is alarmed by what they need not do. */
  private async controlla(esito: Esito, detto: string, { daRipetere }: Guasto) {
    const utente = this.utente!
    await riprova(utente)
    const adesso = new RegExp(`${this.ora}:\\d\\d`)
    const righe = utente.vede().map((riga) => riga.replace(adesso, 'hh:mm'))
    const atteso = (this.attesi[esito] ??= { detto, righe })
    if (!daRipetere) expect(detto, 'what the user is told').toBe(atteso.detto)
    expect(differenze(atteso.righe, righe), `once it is ${esito}`).toEqual([])
  }

  async prova(guasto: Guasto, salta: (perche: string) => never) {
    const utente = (await this.pronta()) ?? salta('there is nothing to write')
    const { rete } = utente
    vi.setSystemTime(new Date(2026, 2, 10, ++this.ora))
    await utente.tocca('BtnNuovo')
    await compila(utente, PER_SALVARE[this.pagina.zelConfig.percorsoVideata])
    const { valori } = utente
    rete.scritte = []

    this.guasta(guasto, true)
    await utente.tocca('BtnConferma')
    if (rete.trattiene) {
      await utente.tocca('BtnConferma')
      expect(await utente.sceglie(ADELINA), 'another resident while it is being saved').toBe(false)
      await utente.legge()
      await rete.rilascia()
    }
    let detto = await utente.legge()
    if (guasto.daRipetere) {
      this.deveRipetere('saved', detto)
      expect(differenze(valori, utente.valori), 'what was typed').toEqual([])
      await utente.tocca('BtnConferma')
      detto = await utente.legge()
    }
    // What is about no resident names none.
    const inviate = rete.scritte.map(({ corpo }) => (corpo.consegna ?? corpo) as typeof corpo)
    const create = inviate.filter(({ id }) => !(Number(id) > 0)).map(({ idRicovero = this.ospite }) => idRicovero)
    expect(create, 'for whom something was created').toEqual([this.ospite])
    await this.controlla('saved', detto, guasto)
    await this.annulla(guasto)
  }

  private async annulla(guasto: Guasto) {
    const utente = this.utente!
    async function chiede() {
      await utente.tocca('BtnMore')
      if (await utente.tocca('BtnAnnulla')) return true
      await utente.tocca('BtnMore')
      return false
    }
    // A second one on the same day may be another thing to the server: the next one meets none.
    if (!(await chiede())) return this.chiudi()
    this.guasta(guasto, false)
    await utente.tocca('Si')
    await utente.rete.rilascia()
    const detto = await utente.legge()
    if (guasto.daRipetere) {
      this.deveRipetere('annulled', detto)
      if (await chiede()) await utente.legge()
    }
    await this.controlla('annulled', detto, guasto)
  }
}
