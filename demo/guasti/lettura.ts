import { expect } from 'vitest'
import { ADELINA, apriPagina, BRUNO, type PaginaDaAprire } from '../pagine'
import { regolare, type Rete, type Strada } from '../rete'
import type { Utente } from '../utente'
import { differenze, GUASTI, inRitardo, riprova } from './guasti'

const DI_LETTURA = GUASTI.filter(({ daRipetere }) => daRipetere)
/** One failure after the other, so that each service meets one. */
const guastoPer = (i: number) => DI_LETTURA[i % DI_LETTURA.length]!

const soloPer =
  (servizio: string, strada: Strada): Strada =>
  (procedi, richiesta, rete) =>
    (richiesta.servizio === servizio ? strada : regolare)(procedi, richiesta, rete)
const serviziChiesti = ({ chieste }: Rete) => new Set(chieste.map(({ servizio }) => servizio))

const guarda = (utente: Utente) => ({ righe: utente.vede(), valori: utente.valori })
type Vista = ReturnType<typeof guarda>

const senzaDati = ({ righe }: Vista) => righe.filter((riga) => riga === 'NESSUN_DATO_PRESENTE').length
const nomeDi = (valore: string) => valore.split(' = ')[0]

/** Until everything has been read nothing looks like no data, and nobody writes into a form that shows other values. */
function controllaAttesa(utente: Utente, attesa: Vista, quale: string) {
  const vista = guarda(utente)
  expect.soft(senzaDati(vista), `${quale}: "no data"`).toBeLessThanOrEqual(senzaDati(attesa))
  const noti = new Set(attesa.valori.map(nomeDi))
  const falsi = vista.valori.filter((valore) => noti.has(nomeDi(valore)) && !attesa.valori.includes(valore))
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

/** Opens a page while all that it reads fails, then while each service does, and while each is late for a former resident. */
export async function provaLettura(pagina: PaginaDaAprire) {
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
    const { nome, strada } = guastoPer(i)
    rete.strada = soloPer(servizio, strada)
    await cambia(ADELINA)
    await controllaGuasto(utente, diAdelina, `${servizio} ${nome}, for another resident`)

    rete.strada = soloPer(servizio, inRitardo)
    await cambia(BRUNO)
    rete.strada = regolare
    await cambia(ADELINA)
    await rete.rilascia()
    expect.soft(differenze(diAdelina.righe, utente.vede()), `${servizio} late, for the former resident`).toEqual([])
  }
  await utente.esce()

  const unaVolta = [...tutti].filter((servizio) => !perOspite.has(servizio))
  for (const [i, servizio] of ['', ...unaVolta].entries()) {
    const { nome, strada } = guastoPer(i)
    const altro = await apriPagina(pagina, BRUNO, servizio ? soloPer(servizio, strada) : strada)
    await controllaGuasto(altro, diBruno, `${servizio || 'everything'} ${nome}`)
    await altro.esce()
  }

  const paziente = await apriPagina(pagina, BRUNO, inRitardo)
  controllaAttesa(paziente, diBruno, 'everything late')
  while (paziente.rete.trattiene) await paziente.rete.rilascia()
  expect.soft(differenze(diBruno.righe, paziente.vede()), 'everything late').toEqual([])
  await paziente.esce()
}
