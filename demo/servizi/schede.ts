import { get, type Argomento } from '../motore'
import type { Struttura } from '../struttura'

/** Highest score of a scale, by its code; any other counts to 100. */
const MASSIMI: Record<string, number> = {
  3: 10,
  4: 30,
  5: 28,
  8: 15,
  16: 23,
  19: 6,
  27: 8,
  31: 10,
  35: 10,
  36: 10,
  37: 10,
  38: 10,
  55: 20,
}
const massimo = (codice: string) => MASSIMI[codice] ?? 100

/** What all assessment scales ask: their description, the bands of their scores, the profile's validity. */
export default ({ menu }: Struttura): Argomento => ({
  impostazioni: { '/zel/qim/vz/ws/genQim/skval/impostazioni/getbyprofilo': [{ scadenza: 306, ggControlloIngresso: 7 }] },
  servizi: {
    '/zel/qim/vz/ws/genQim/skval/moduli/get': get('id', ({ id }) => [
      {
        id,
        descrModulo: menu.schede?.find((v) => v.codVideata === id)?.descrizione ?? '',
        descrArea: 'Valutazione',
        provvedimenti: 'T',
        totale: massimo(id),
        areaRisp: 50,
        domandaRisp: 1,
      },
    ]),
    '/zel/qim/vz/ws/genQim/skval/risultati/listbymodulo': get('codiceModulo', ({ codiceModulo }) => {
      const terzo = Math.floor(massimo(codiceModulo) / 3)
      return ['Lieve', 'Moderato', 'Grave'].map((descrizione, i) => ({
        id: 900 + i,
        codiceModulo,
        descrizione,
        punteggioMin: i && i * terzo + 1,
        punteggioMax: i === 2 ? massimo(codiceModulo) : (i + 1) * terzo,
      }))
    }),
  },
  risposte: { '50/1': ['Sorveglianza rafforzata', 'Segnalazione al medico', 'Rivalutazione a breve'] },
})
