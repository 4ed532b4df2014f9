import { expect, vi, type TestContext } from 'vitest'
import { diversi, quantiValori } from '@/std/differenze'
import { ControllerRegistrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { comeCollega } from '../accedi'
import type { PaginaDaAprire } from '../pagine'
import { interrotta, perduta, regolare, type Richiesta, type Strada } from '../rete'
import type { Campo } from '../schermata'
import { differenze } from './guasti'
import { cambia, correggibile, NOTA } from './moduli'
import { annulla, nuova, Scrittoio } from './Scrittoio'

/** What becomes of the first request that writes; all others go well. */
function laPrima(strada: Strada): Strada {
  let passata = false
  return (procedi, richiesta, rete) => {
    if (passata || !richiesta.scrive) return regolare(procedi, richiesta, rete)
    passata = true
    return strada(procedi, richiesta, rete)
  }
}

/** What a value is not called on screen. */
const SENZA_PAROLE = /undefined|\bnull\b|NaN|\[object|_tmp_|<\/?\w+>|: (\d*[,;].*)?$/m

/** Screens of which an untouched form says something. */
const ANCHE_VUOTE = new Set([
  // When an event was looked after is a finding, too.
  'VZ.eventi.GridMonitoraggio',
  // Whether a quantity is missing is up to the server.
  'VZ.alimentazione.BilancioIdrico',
])

/** Whether the browser reloads the page without a question. */
const ricarica = () => dispatchEvent(new Event('beforeunload', { cancelable: true }))

/** What a request says, whichever entry it is about. */
const senzaId = (richiesta?: Richiesta): unknown =>
  JSON.parse(JSON.stringify(richiesta?.corpo ?? null, (nome, valore: unknown) => (nome === 'id' ? undefined : valore)))

/** What is written on a page stays: until it is saved, once it is, and beside what others write. */
class Tenuta extends Scrittoio {
  private cambiati: string[] = []

  /** Changes one field more, of those that hold something if possible. Gives how it looks then. */
  private async cambiaUno(): Promise<string | undefined> {
    const campi = this.utente!.vede().campi.filter(
      (campo) => correggibile(campo) && !campo.nascosto && !this.cambiati.includes(campo.nome),
    )
    const scritto = (campo: Campo) => Number(campo.controlli.some(({ tenuto }) => tenuto))
    for (const { nome } of campi.toSorted((a, b) => scritto(b) - scritto(a))) {
      const cambiato = await cambia(this.utente!, nome)
      if (cambiato && this.cambiati.push(nome)) return cambiato
    }
    // Once all have had their turn it begins anew, though not with the latest.
    if (this.cambiati.length < 2) return undefined
    this.cambiati = this.cambiati.slice(-1)
    return this.cambiaUno()
  }

  /** What each field holds. */
  private get tenuti() {
    const { campi } = this.utente!.vede()
    return new Map(campi.map(({ nome, controlli }) => [nome, controlli.map(({ tenuto }) => tenuto).join()]))
  }

  /** Gives fields another value, each of them if that is possible, and tells which have one in the end, and what all hold then. */
  private async cambiaTutti(campi: readonly Campo[], altri = false) {
    const utente = this.utente!
    const prima = this.tenuti
    for (const { nome } of campi) await cambia(utente, nome, altri)
    // There may be a remark on a value.
    await utente.legge()
    const { tenuti } = this
    return { tenuti, cambiati: [...tenuti].flatMap(([nome, tenuto]) => (tenuto === (prima.get(nome) ?? tenuto) ? [] : nome)) }
  }

  /** A new registration that is confirmed as it begins is nobody's, unless it says something as it begins. */
  async vuota() {
    const utente = this.utente!
    const { rete } = utente
    if (!(await this.comincia())) return this.chiudi()
    // Beneath another page its opener is waiting.
    if (!this.pagina.tocchi) expect.soft(ricarica(), 'a reload goes without a question while nothing is written').toBe(true)
    if (!this.continua && !ANCHE_VUOTE.has(this.pagina.videata)) {
      await this.conferma()
      await utente.rifiuta()
      const detto = await utente.legge()
      expect.soft(rete.chieste.filter(nuova), `saved though nobody wrote it, when the user was told "${detto}"`).toEqual([])
    }
    await utente.tocca('BtnRipristina')
    expect.soft(await utente.rifiuta(), 'whoever gives up what they have not written is asked').toBe(false)
    await this.chiudi()
  }

  /** Whoever would leave it is asked, and finds it as it was when they stay. */
  async resta() {
    const utente = this.utente!
    const { valori } = utente.vede()
    // What a former one said may be all there is.
    if (!this.continua) expect.soft(ricarica(), 'a reload goes without a question').toBe(false)
    const lungo = valori.some((valore) => valore.includes(NOTA))
    if (lungo && ((await utente.tocca('BtnRipristina')) || (await utente.tocca('Esci'))))
      expect.soft(await utente.rifiuta(), 'whoever gives it up is asked').toBe(true)
    expect.soft(differenze(valori, utente.vede().valori), 'what was typed, for who stays').toEqual([])
  }

  /** Its save gets no answer, and is finished all the same; what is corrected then is in the record once. */
  async corregge() {
    const utente = this.utente!
    const { rete } = utente
    rete.scritte = []
    rete.strada = laPrima(interrotta)
    await this.conferma()
    await utente.legge()
    const corretto = await this.cambiaUno()
    await this.conferma()
    const detto = await utente.legge()
    const quando = `once "${corretto}" was corrected after a lost answer, and the user told "${detto}"`
    const [prima] = rete.scritte
    if (!prima) return expect.fail(`Nothing was saved: the user was told "${detto}"`)
    // What it brings along is created and annulled with it.
    const delSuoTipo = ({ servizio }: Richiesta) => servizio.startsWith(prima.servizio.replace(/\w+$/, ''))
    const create = rete.scritte.filter((richiesta) => delSuoTipo(richiesta) && nuova(richiesta)).flatMap(({ corpo }) => corpo)
    const annullate = rete.chieste.filter((richiesta) => delSuoTipo(richiesta) && annulla(richiesta))
    // In a list that doesn't tell whose an entry is the first one stays, and the user hears of it.
    const restano = [prima.corpo].flat().length + Number(detto.includes('quanto era stato scritto prima'))
    expect.soft(create.length - annullate.length, `entries ${quando}`).toBe(restano)
    // Some can only be sent as they are.
    if (!corretto) return
    const [inviata, tenuta] = [prima, rete.scritte.findLast(delSuoTipo)].map(senzaId)
    expect.soft(diversi(tenuta, inviata), `the entry is another one ${quando}`).toBe(true)
    if (this.conTestata) expect.soft(utente.vede().valori, quando).toContain(corretto)
  }

  /** What was filled in whole may be closed for good: then another one takes its place that can still be changed. */
  async riapre() {
    if (!this.mostraSalvata || this.utente!.vede().campi.some(correggibile) || !(await this.riprende())) return
    await this.scrive()
    await this.conferma()
    await this.utente!.legge()
  }

  /** Confirms, and what is sent never arrives. */
  private async perde() {
    let persa: Richiesta | undefined
    this.utente!.rete.strada = laPrima((_, richiesta) => {
      persa = richiesta
      return perduta()
    })
    await this.conferma()
    return { detto: await this.utente!.legge(), persa: persa as Richiesta | undefined }
  }

  /** What nobody else has touched is saved at once. */
  async aggiorna() {
    if (!this.mostraSalvata || !(await this.cambiaUno())) return
    await this.conferma()
    await this.controllaIndisturbata(1)
    await this.utente!.legge()
  }

  /**
   * While a colleague changes all that there is but one field, that one is changed on the page as it was read before, and every
   * other one of hers. What comes of both is seen before it is saved.
   */
  async conCollega() {
    const utente = this.utente!
    const { rete } = utente
    if (!this.mostraSalvata) return
    const [mio, ...altri] = utente.vede().campi.filter(correggibile)
    if (!mio) return
    const suoi = altri.length ? altri : [mio]
    const lei = await this.cambiaTutti(suoi, true)
    if (!lei.cambiati.length) return
    const { persa: sua, detto: rifiuto } = await this.perde()
    await utente.tocca('BtnRipristina')
    await utente.legge()
    if (!sua) return expect.fail(`"${lei.cambiati.join()}" can't be saved: the user was told "${rifiuto}"`)
    const { success, message } = await comeCollega(rete)(sua.servizio, Object.fromEntries(sua.query), sua.corpo)
    expect(success, `what a colleague saves: ${JSON.stringify(message)}`).toBe(true)
    const io = await this.cambiaTutti([mio, ...suoi.filter((_, i) => i % 2)])
    // What both have answered alike is no news.
    const cambiati = lei.cambiati.filter((nome) => lei.tenuti.get(nome) !== io.tenuti.get(nome))
    if (!io.cambiati.length || !cambiati.length) return
    rete.chieste = []
    await this.conferma()
    const detto = await utente.legge()
    expect.soft(detto, `a colleague has changed "${cambiati.join()}"`).toContain('Nel frattempo')
    expect.soft(detto, 'what the colleague has changed').not.toMatch(SENZA_PAROLE)
    const scritte = rete.chieste.filter(({ scrive }) => scrive)
    expect.soft(scritte, `saved unseen, when the user was told "${detto}"`).toEqual([])
    const { campi, valori } = utente.vede()
    const taciuti = campi.filter(({ nome, cornice }) => cambiati.includes(nome) && !cornice.segno)
    expect
      .soft(
        taciuti.map(({ nome }) => nome),
        'changed by the colleague without being marked',
      )
      .toEqual([])
    await this.conferma()
    const poi = await utente.legge()
    const quando = `what was seen, when the user was told "${detto}", then "${poi}"`
    expect.soft(this.diversiDa(valori), `saved otherwise than ${quando}`).toEqual([])
    expect.soft(Boolean(utente.vede().pulsante('BtnConferma')), `not saved yet: ${quando}`).toBe(false)
  }

  /** Another one of the same minute never arrives at first. */
  async seconda() {
    const utente = this.utente!
    const { rete } = utente
    if (!(await this.riprende()) || !(await this.scrive())) return
    const { persa } = await this.perde()
    // There may only be one, which is shown again.
    if (!persa || !nuova(persa)) return
    await this.conferma()
    const detto = await utente.legge()
    // The server may have a reason against it, but it gets to know of it.
    expect.soft(rete.chieste.some(nuova), `a second one of the same minute, when the user was told "${detto}"`).toBe(true)
  }
}

type Valori = Record<string, unknown>
/** What is listened to of a screen. */
interface Ascoltato {
  record: Valori
  originale: Valori | null
  campi: Set<{ nomi: readonly string[] }>
  digitati: Set<string>
  contenuto: (this: Ascoltato, record: Valori) => Valori
  fotografa: (this: Ascoltato) => void
}

/**
 * A registration is known by what it says in the server's words, and what changes of it is told by its fields. What is missing there
 * tells nothing apart: another one passes for it, and nobody hears that a colleague has changed it.
 */
function ascoltaRegistrazioni() {
  const base = ControllerRegistrazione.prototype as unknown as Ascoltato
  const { contenuto, fotografa } = base
  /** What was typed and got lost on the way to the server's words. */
  const persi = new Set<string>()
  /** What registrations held, and what had a field at any time. */
  const detti = new Set<string>()
  const mostrati = new Set<string>()
  const seguiti = new WeakSet<object>()
  const guarda = (schermo: Ascoltato) => {
    const { record, campi } = schermo
    const nota = ({ nomi }: { nomi: readonly string[] }) => nomi.forEach((nome) => mostrati.add(nome))
    campi.forEach(nota)
    if (!seguiti.has(campi)) {
      seguiti.add(campi)
      campi.add = (campo) => (nota(campo), Set.prototype.add.call(campi, campo))
    }
    // What neither a list nor anybody's answer is may be a question that this profile doesn't ask.
    const scritto = (nome: string) => Array.isArray(record[nome]) || diversi(record[nome], schermo.originale?.[nome])
    for (const nome of Object.keys(record)) if (nome !== 'id' && quantiValori(record[nome]) && scritto(nome)) detti.add(nome)
  }
  const spie = [
    vi.spyOn(base, 'contenuto').mockImplementation(function (this: Ascoltato, record) {
      const tradotto = contenuto.call(this, record)
      for (const nome of this.digitati) if (quantiValori(record[nome]) && !quantiValori(tradotto[nome])) persi.add(nome)
      guarda(this)
      return tradotto
    }),
    vi.spyOn(base, 'fotografa').mockImplementation(function (this: Ascoltato) {
      fotografa.call(this)
      guarda(this)
    }),
  ]
  return {
    persi,
    get senzaCampo() {
      return [...detti].filter((nome) => !mostrati.has(nome))
    },
    finisce: () => spie.forEach((spia) => spia.mockRestore()),
  }
}

/** Writes on a page while answers are lost, and while a colleague does so too. */
export async function provaTenuta(pagina: PaginaDaAprire, { skip }: TestContext) {
  const tenuta = new Tenuta(pagina)
  const registrazioni = ascoltaRegistrazioni()
  try {
    if (await tenuta.pronta()) await tenuta.vuota()
    if (!(await tenuta.pronta()) || !(await tenuta.scrive(true))) skip(tenuta.perche)
    await tenuta.resta()
    await tenuta.corregge()
    await tenuta.riapre()
    await tenuta.aggiorna()
    await tenuta.conCollega()
    await tenuta.seconda()
    expect([...registrazioni.persi], 'what a registration says, and is not known by').toEqual([])
    expect(registrazioni.senzaCampo, 'saved without a field: `Mostrato` makes one of a list, a mark, a text in a window').toEqual(
      [],
    )
  } finally {
    registrazioni.finisce()
    await tenuta.chiudi()
  }
}
