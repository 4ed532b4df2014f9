import { afterAll, afterEach, beforeEach, describe, expect, onTestFailed, test, vi } from 'vitest'
import { apriPagina, pagineDeiMenu, type PaginaDaAprire } from '@demo/banco'
import { regolare, type Rete, type Strada } from '@demo/rete'
import type { Utente } from '@demo/utente'

/**
 * Every screen that a menu opens, on its real page, while the server or the way to it fails. A new screen is in it as soon as
 * it exists; it needs a line here only when its required fields and a note are not enough to save it: what to write or choose,
 * by the name of the field. `npx vitest run guasti -t Tinetti` tries one screen.
 */
const RISPOSTE: Record<string, Record<string, string>> = {
  'VZ.parametri.Parametri': { frequenza: '72' },
}

/** Screens with a fault that is known and being mended: when it is gone, this line has to go too. */
const GUASTI_IN_LETTURA = new Set(['VZ.parametri.Parametri', 'VZ.eventi.catetere.Catetere'])

interface Guasto {
  nome: string
  /** What becomes of the request that matters. */
  strada: Strada
  /** The user has to ask again. */
  daRipetere?: boolean
  /** What becomes of all requests after it. */
  poi?: Strada
}

const perduta = () => Promise.reject<Response>(new TypeError('Failed to fetch'))
const risponde =
  (corpo: unknown, status = 200) =>
  async () =>
    Response.json(corpo, { status })

const GUASTI: readonly Guasto[] = [
  { nome: 'no failure', strada: regolare },
  { nome: 'lost', strada: perduta, daRipetere: true },
  { nome: 'done, but the answer is lost', strada: (procedi) => procedi().then(perduta), daRipetere: true },
  { nome: 'done, but the answer is empty', strada: (procedi) => procedi().then(risponde({})), daRipetere: true },
  { nome: 'refused', strada: risponde({ success: false, message: 'Servizio sospeso' }), daRipetere: true },
  { nome: 'refused without a reason', strada: risponde({ success: false }), daRipetere: true },
  { nome: 'an error of the server', strada: risponde('Internal Server Error', 500), daRipetere: true },
  { nome: 'the session has expired', strada: risponde({ success: false }, 401) },
  { nome: 'late', strada: (procedi, _, rete) => procedi().finally(() => rete.trattieni()) },
  { nome: 'nothing answers afterwards', strada: regolare, poi: perduta },
]
const DI_LETTURA = GUASTI.filter(({ daRipetere }) => daRipetere)

const BRUNO = 7002
const ADELINA = 7001

/** What is missing from a list of lines, and what is too much. */
function differenze(attese: readonly string[], viste: readonly string[]) {
  const oltre = (a: readonly string[], b: readonly string[], segno: string) => {
    const resto = [...b]
    return a.filter((riga) => !resto.includes(riga) || !resto.splice(resto.indexOf(riga), 1)).map((riga) => `${segno} ${riga}`)
  }
  return [...oltre(attese, viste, 'missing:'), ...oltre(viste, attese, 'too much:')]
}

/** Asks again for whatever could not be read, now that everything answers. */
async function riprova(utente: Utente) {
  utente.rete.strada = regolare
  for (let volte = 0; volte < 20 && (await utente.tocca('Riprova')); volte++) await utente.legge()
}

// ---- Reading ----

const soloPer =
  (servizio: string, strada: Strada): Strada =>
  (procedi, richiesta, rete) =>
    (richiesta.servizio === servizio ? strada : regolare)(procedi, richiesta, rete)
const serviziChiesti = ({ chieste }: Rete) => new Set(chieste.map(({ servizio }) => servizio))

const guarda = (utente: Utente) => ({ righe: utente.vede(), valori: utente.valori })
type Vista = ReturnType<typeof guarda>

/** Until everything has been read nothing looks like no data, and nobody writes into a form that shows other values. */
function controllaAttesa(utente: Utente, attesa: Vista, quale: string) {
  const senzaDati = ({ righe }: Vista) => righe.filter((riga) => riga === 'NESSUN_DATO_PRESENTE').length
  const vista = guarda(utente)
  expect.soft(senzaDati(vista), `${quale}: "no data"`).toBeLessThanOrEqual(senzaDati(attesa))
  const campo = (valore: string) => valore.split(' = ')[0]!
  const noti = new Set(attesa.valori.map(campo))
  const falsi = vista.valori.filter((valore) => noti.has(campo(valore)) && !attesa.valori.includes(valore))
  if (utente.campi.length) expect.soft(falsi, `${quale}: values in an open form`).toEqual([])
}

/** What could not be read can be asked for again, and then the page is as if nothing had happened. */
async function controllaGuasto(utente: Utente, attesa: Vista, quale: string) {
  await utente.legge()
  if (!differenze(attesa.righe, utente.vede()).length) return
  controllaAttesa(utente, attesa, quale)
  expect.soft(utente.pulsante('Riprova')?.textContent, `${quale}: the way to ask again`).toBeDefined()
  await riprova(utente)
  expect.soft(differenze(attesa.righe, utente.vede()), `${quale}: after asking again`).toEqual([])
}

async function provaLettura(pagina: PaginaDaAprire) {
  const utente = await apriPagina(pagina, BRUNO)
  const { rete } = utente
  const tutti = serviziChiesti(rete)
  await utente.legge()
  const diBruno = guarda(utente)

  async function cambia(chi: number) {
    await utente.sceglie(chi)
    await utente.legge()
  }
  rete.chieste = []
  await cambia(ADELINA)
  const diAdelina = guarda(utente)
  const perOspite = serviziChiesti(rete)
  perOspite.delete('anagrafica/getMobile')

  for (const [i, servizio] of [...perOspite].entries()) {
    await cambia(BRUNO)
    const { nome, strada } = DI_LETTURA[i % DI_LETTURA.length]!
    rete.strada = soloPer(servizio, strada)
    await cambia(ADELINA)
    await controllaGuasto(utente, diAdelina, `${servizio} ${nome}, for another resident`)

    rete.strada = soloPer(servizio, (procedi) => procedi().finally(() => rete.trattieni()))
    await cambia(BRUNO)
    rete.strada = regolare
    await cambia(ADELINA)
    await rete.rilascia()
    expect.soft(differenze(diAdelina.righe, utente.vede()), `${servizio} late, for the former resident`).toEqual([])
  }
  utente.esce()

  const unaVolta = [...tutti].filter((servizio) => !perOspite.has(servizio))
  for (const [i, servizio] of ['', ...unaVolta].entries()) {
    const { nome, strada } = DI_LETTURA[i % DI_LETTURA.length]!
    const altro = await apriPagina(pagina, BRUNO, servizio ? soloPer(servizio, strada) : strada)
    await controllaGuasto(altro, diBruno, `${servizio || 'everything'} ${nome}`)
    altro.esce()
  }

  const paziente = await apriPagina(pagina, BRUNO, (procedi, _, { trattieni }) => procedi().finally(trattieni))
  for (controllaAttesa(paziente, diBruno, 'everything late'); paziente.rete.trattiene;) await paziente.rete.rilascia()
  expect.soft(differenze(diBruno.righe, paziente.vede()), 'everything late').toEqual([])
  paziente.esce()
}

// ---- Writing ----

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
  for (const [nome, valore] of Object.entries(risposte)) await utente.scrive(utente.campo(nome), valore)
  for (let campo; (campo = utente.campi.find((c) => obbligatorio(c) && vuoto(c)));) await utente.scrive(campo, risposta(campo))
  const nota = utente.campi.find((campo) => campo.matches('textarea, input:not([type], [inputmode])') && vuoto(campo))
  if (nota) await utente.scrive(nota, NOTA)
}

/** One registration after the other is written and annulled, each time with another failure. */
class Scrittura {
  private utente?: Utente
  private ospite = BRUNO
  private ora = 10
  /** What it is like without a failure. */
  private attesa: Partial<Record<'salvata' | 'annullata', { detto: string; righe: string[] }>> = {}

  constructor(private readonly pagina: PaginaDaAprire) {}

  chiudi() {
    this.utente?.esce()
    this.utente = undefined
  }

  /** The page where a new registration can be written, for a resident who may have one; nothing when no one may. */
  private async pronta() {
    const scrivibile = (utente?: Utente) =>
      utente?.pulsante('BtnNuovo') || (this.pagina.zelConfig.tipo === 2 && utente?.campi.length)
    if (scrivibile(this.utente)) return this.utente
    this.chiudi()
    this.utente = await apriPagina(this.pagina, this.ospite)
    while (!scrivibile(this.utente) && this.ospite < BRUNO + 12) await this.utente.sceglie(++this.ospite)
    return scrivibile(this.utente) ? this.utente : undefined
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

  /** Whatever went wrong, in the end the page shows the same, and the user has been told neither too much nor too little. */
  private async controlla(esito: 'salvata' | 'annullata', detto: string) {
    const utente = this.utente!
    await riprova(utente)
    const adesso = new RegExp(`${this.ora}:\\d\\d`)
    const righe = utente.vede().map((riga) => riga.replace(adesso, 'hh:mm'))
    this.attesa[esito] ??= { detto, righe }
    expect(differenze(this.attesa[esito].righe, righe), `once it is ${esito}`).toEqual([])
  }
  private deveSpiegare(esito: 'salvata' | 'annullata', detto: string) {
    expect(detto, 'what the user is told').not.toBe('')
    expect(detto, 'what the user is told').not.toBe(this.attesa[esito]?.detto)
  }

  /** False when there is nothing to write. */
  async prova(guasto: Guasto) {
    const utente = await this.pronta()
    if (!utente) return false
    const { rete } = utente
    vi.setSystemTime(new Date(2026, 2, 10, ++this.ora))
    await utente.tocca('BtnNuovo')
    await compila(utente, RISPOSTE[this.pagina.zelConfig.percorsoVideata])
    const { valori } = utente
    rete.scritte = []

    this.guasta(guasto, true)
    await utente.tocca('BtnConferma')
    if (rete.trattiene) {
      await utente.tocca('BtnConferma')
      expect(await utente.sceglie(ADELINA), 'another resident while it is being saved').toBe(false)
      await rete.rilascia()
    }
    let detto = await utente.legge()
    if (guasto.daRipetere) {
      this.deveSpiegare('salvata', detto)
      expect(differenze(valori, utente.valori), 'what was typed').toEqual([])
      await utente.tocca('BtnConferma')
      detto = await utente.legge()
    }
    const create = rete.scritte.filter(({ corpo }) => !(Number(corpo.id) > 0))
    expect(
      create.map(({ corpo }) => corpo.idRicovero),
      'for whom something was created',
    ).toEqual([this.ospite])
    await this.controlla('salvata', detto)
    await this.annulla(GUASTI[0]!)
    return true
  }

  private async annulla(guasto: Guasto) {
    const utente = this.utente!
    const chiede = async () => {
      await utente.tocca('BtnMore')
      if (await utente.tocca('BtnAnnulla')) return true
      await utente.tocca('BtnMore')
      return false
    }
    // A second one on the same day may be another thing to the server: the next round finds none.
    if (!(await chiede())) return this.chiudi()
    this.guasta(guasto, false)
    await utente.tocca('Si')
    await utente.rete.rilascia()
    const detto = await utente.legge()
    if (guasto.daRipetere) {
      this.deveSpiegare('annullata', detto)
      if (await chiede()) await utente.legge()
    }
    await this.controlla('annullata', detto)
  }
}

// ---- Nothing fails unheard ----

let lamentele: string[] = []
const nota = (...parole: unknown[]) => void lamentele.push(parole.map(String).join(' '))
const altri = process.listeners('unhandledRejection')
process.removeAllListeners('unhandledRejection').on('unhandledRejection', nota)
afterAll(() => {
  process.removeListener('unhandledRejection', nota)
  for (const altro of altri) process.on('unhandledRejection', altro)
})
beforeEach(() => {
  lamentele = []
  vi.spyOn(console, 'error').mockImplementation(nota)
  vi.spyOn(console, 'warn').mockImplementation(nota)
})
afterEach(() => expect(lamentele, 'errors that nobody dealt with').toEqual([]))

const pagine = (await pagineDeiMenu()).map((pagina) => [pagina.zelConfig.percorsoVideata, pagina] as const)

describe.each(pagine)('%s', { timeout: 30_000 }, (classe, pagina) => {
  test('is read', { fails: GUASTI_IN_LETTURA.has(classe) }, () => provaLettura(pagina))

  const scrittura = new Scrittura(pagina)
  afterAll(() => scrittura.chiudi())
  test.each(GUASTI)('is written, $nome', async (guasto) => {
    onTestFailed(() => scrittura.chiudi())
    await scrittura.prova(guasto)
  })
})
