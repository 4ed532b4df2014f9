import { numero, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, risposta, type Domanda } from '@/view/zel-utils/schede/domande'

/** Seven answers, whose texts follow each other in the table. */
const domanda = <K extends string>(name: K, label: string, prima: number): Domanda<K> => ({
  name,
  label,
  itemsCfg: Array.from({ length: 7 }, (_, i) => risposta(String(i + 1), `CGI_RISPOSTA${prima + i}`)),
})
export const CGI = [
  { titolo: 'CGI_TITOLO1', domande: [domanda('gravita', 'CGI_DOMANDA1', 1)] },
  { titolo: 'CGI_TITOLO2', domande: [domanda('miglioramento', 'CGI_DOMANDA2', 8)] },
]

/** A therapeutic effect, over each level of side effects. */
const efficacia = <K extends string>(name: K, label: string, effetto: number): Domanda<K> => ({
  name,
  label,
  itemsCfg: [1, 2, 3, 4].map((collaterali) => {
    const indice = (effetto / collaterali).toFixed(2)
    const html = indice.replace('.00', '').replace('.', ',')
    return { html, zelInputValue: Number(indice), label: `CGI_EFFICACIA${collaterali}` }
  }),
})
export const EFFICACIA = [
  {
    titolo: 'CGI_TITOLO3',
    domande: [
      efficacia('efficacia4', 'CGI_EFFICACIA5', 4),
      efficacia('efficacia3', 'CGI_EFFICACIA6', 3),
      efficacia('efficacia2', 'CGI_EFFICACIA7', 2),
      efficacia('efficacia1', 'CGI_EFFICACIA8', 1),
    ],
  },
]

export const cgi = { id: numero, ...campiRisposte(CGI), ...campiRisposte(EFFICACIA), scadenza: valore }
export type Cgi = RecordDi<typeof cgi>
