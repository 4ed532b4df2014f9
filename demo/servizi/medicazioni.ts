import { testoData } from '@/data/date'
import { dopo } from '../dati/eventi'
import { accanto, durata, regoleSeguito } from '../dati/lesioni'
import { get, type Argomento, type DelProfilo, type PerAprire } from '../motore'
import type { Registrazione } from '../registrazioni'
import type { Struttura } from '../struttura'

const BASE = '/zel/qim/vz/ws/medicazioni'
const PIANI = '/zel/qim/vz/ws/eventi/lesioni/medicazioni'

interface Prodotto {
  aic: string
  codArticolo: number
  idCassetto: number
  descrizioneFormatted: string
  attivo: boolean
}

/** What each drawer holds; a product with "-" before it is not bought any more. */
const CASSETTI = Object.entries({
  Detersione: ['Soluzione fisiologica 0,9% 10 ml', 'Garze sterili 10 × 10 cm', '-Garze non sterili 20 × 20 cm'],
  'Medicazioni primarie': [
    'Idrogel 15 g',
    'Alginato di calcio 10 × 10 cm',
    'Idrofibra con argento 10 × 10 cm',
    '-Pasta idrocolloidale 30 g',
  ],
  'Medicazioni secondarie': ['Schiuma di poliuretano 10 × 10 cm', 'Film trasparente 10 × 12 cm'],
  Fissaggio: ['Cerotto in tessuto non tessuto 10 cm', 'Benda elastica 8 cm'],
}).map(([descrizione, prodotti], i) => ({
  id: 41 + i,
  descrizione,
  listaFarmaci: prodotti.map((nome, j): Prodotto => ({
    aic: `9${i}00${j}1`,
    codArticolo: 6100 + i * 10 + j,
    idCassetto: 41 + i,
    descrizioneFormatted: nome.replace('-', ''),
    attivo: !nome.startsWith('-'),
  })),
}))
const PRODOTTI = CASSETTI.flatMap(({ listaFarmaci }) => listaFarmaci)

export const perAprire: PerAprire = {
  'VZ.eventi.lesioni.tabMedicazione.TabMedicazione': ['VZ.eventi.lesioni.Lesioni', 'BtnMedicazione'],
  'VZ.eventi.lesioni.tabMedicazioneDue.TabMedicazioneDue': ['VZ.eventi.lesioni.Lesioni', 'BtnMedicazione'],
}
export const delProfilo: DelProfilo = { 'VZ.eventi.lesioni.tabMedicazioneDue.TabMedicazioneDue': 12 }

/** The dressings of a lesion: those that were done, with their products, and those that are planned. */
export default (struttura: Struttura): Argomento => {
  const { archivi } = struttura
  const tra = durata(struttura)
  const vicine = (base: string, legame: string, r: Registrazione) => accanto(archivi.get(base)!.elenco(Number(r[legame])), r)
  const usati = (r: Registrazione) => (r.lesioneMedDett ?? []) as Record<string, unknown>[]

  return {
    registrazioni: [
      {
        base: BASE,
        campi: 'note lesioneMedDett(aic codArticolo idCassetto idLesione ordine) idPrev idNext',
        di: 'idLesione',
        verbi: { get: 'get' },
        storia: {
          ogni: 3,
          quante: 20,
          tra,
          campi: (caso, _quando, idLesione) => {
            const inOrdine = caso.forse(0.5)
            const scelti = PRODOTTI.filter(() => caso.forse(0.35))
            return {
              note: caso.forse(0.4)
                ? caso.uno(['Medicazione asciutta, sostituita', 'Medicazione satura', 'Bordi protetti'])
                : null,
              lesioneMedDett: scelti.map(({ aic, codArticolo, idCassetto }, i) => ({
                ...{ aic, codArticolo, idCassetto, idLesione },
                ordine: inOrdine ? i + 1 : null,
              })),
            }
          },
        },
        calcola: (r) => {
          const { prima, dopo: poi } = vicine(BASE, 'idLesione', r)
          return { idPrev: prima, idNext: poi }
        },
        seSalva: [
          ...regoleSeguito(struttura, 'idLesione'),
          (r) => !Array.isArray(r.lesioneMedDett) && 'Mancano i prodotti usati',
          (r) =>
            usati(r).some(
              (usato) =>
                usato.idLesione !== r.idLesione ||
                !PRODOTTI.some(
                  (p) => p.aic === usato.aic && p.idCassetto === usato.idCassetto && p.codArticolo === usato.codArticolo,
                ),
            ) && 'Prodotto sconosciuto',
        ],
      },
      {
        base: PIANI,
        campi: 'dal al frequenza note compilatoreMod dataMod prev_Id next_Id',
        di: 'idTe',
        verbi: { get: 'get' },
        storia: {
          ogni: 14,
          quante: 5,
          tra,
          campi: (caso, quando) => ({
            dal: `${testoData(quando).slice(0, 10)}T00:00:00`,
            al: dopo(quando, 13) < struttura.inizio ? `${testoData(dopo(quando, 13)).slice(0, 10)}T23:59:59` : null,
            frequenza: caso.intero(301, 303),
            note: caso.uno(['Detersione, idrogel, schiuma', 'Alginato e film trasparente', 'Sola protezione dei bordi']),
          }),
        },
        calcola: (r) => {
          const { prima, dopo: poi } = vicine(PIANI, 'idTe', r)
          return { prev_Id: prima, next_Id: poi }
        },
        seSalva: [
          ...regoleSeguito(struttura, 'idTe'),
          (r) => !(r.dal && r.frequenza) && "Indicare l'inizio e la frequenza",
          (r) => Boolean(r.al) && String(r.al) < String(r.dal) && 'Il piano finisce prima di cominciare',
        ],
      },
    ],
    servizi: {
      [`${BASE}/cassetti/listwithfarmaci`]: get('#idProfilo farmaciAttivi', ({ farmaciAttivi }) =>
        CASSETTI.map(({ listaFarmaci, ...cassetto }) => ({
          ...cassetto,
          listaFarmaci: listaFarmaci
            .filter(({ attivo }) => attivo || farmaciAttivi !== 'true')
            .map(({ attivo: _, ...prodotto }) => prodotto),
        })),
      ),
    },
  }
}
