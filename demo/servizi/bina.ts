import { get, type Argomento } from '../motore'
import { scala } from '../dati/scala'
import type { Struttura } from '../struttura'

const pesi = (...valori: number[]) => valori.map(String)
const VOCI = {
  attivitaVitaQuot: pesi(10, 20, 50, 100),
  mobilita: pesi(10, 30, 80, 100),
  comunicazione: pesi(10, 30, 70, 100),
  distComport: pesi(10, 50, 80, 100),
  deficitSens: pesi(10, 20, 80, 100),
  ctrlSfint: pesi(10, 30, 70, 100),
  medicazioni: pesi(10, 30, 40, 100),
  necessitaPrestSan: pesi(10, 20, 40, 100),
  reteSociale: pesi(10, 30, 70, 100),
  attivitaImpiegoTempo: pesi(10, 30, 60, 100),
}
const TRATTAMENTI = ['', '2', '3', '4', '5'].map((n) => `trattamentiSpecialist${n}`)

export default ({ archivi }: Struttura): Argomento => ({
  ...scala({
    codice: 32,
    tipoTestata: 'Bina',
    nome: 'bina',
    campi: `
      tipoValutazione confermaValutazioneUvg ${TRATTAMENTI.join(' ')} note codUtente modelPunteggio(punteggio)
      nonSomministrabile`,
    sotto: 'genQim/skval',
    voci: VOCI,
    // As a facility wrote them: 300 is in two bands, 601 to 649 in none.
    fasce: [
      { fino: 300, descrizione: 'Fabbisogno assistenziale ridotto' },
      { da: 300, fino: 600, descrizione: 'Fabbisogno assistenziale medio' },
      { da: 650, fino: 1000, descrizione: 'Fabbisogno assistenziale elevato' },
    ],
    provvedimenti: true,
    altro: (_, { necessitaPrestSan }) => ({
      tipoValutazione: 2,
      confermaValutazioneUvg: null,
      ...(necessitaPrestSan === '100' && Object.fromEntries(TRATTAMENTI.map((campo, i) => [campo, i ? 0 : 5]))),
    }),
    calcola: (punteggio) => ({ modelPunteggio: { punteggio } }),
    seSalva: [
      (r) => !r.codUtente && "Manca l'utente",
      (r) => ![1, 2, 3].includes(Number(r.tipoValutazione)) && 'Tipo di valutazione non previsto',
      (r) => r.necessitaPrestSan === '100' && TRATTAMENTI.some((campo) => r[campo] == null) && 'Mancano i trattamenti',
    ],
  }),
  servizi: {
    '/zel/qim/vz/ws/genQim/skval/bina/exists': get('#idRicoveroQim', ({ idRicoveroQim }) =>
      archivi
        .get('Bina')!
        .elenco(idRicoveroQim)
        .some(({ deletedData }) => !deletedData),
    ),
  },
})
