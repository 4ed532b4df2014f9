import { get, type Argomento } from '../motore'
import type { Struttura } from '../struttura'

/** The answer catalogue. */
export default ({ risposte }: Struttura): Argomento => {
  const leggi = get('#codArea #codDomanda #idProfilo', ({ codArea, codDomanda }) => risposte.di(codArea, codDomanda))
  return {
    servizi: {
      '/zel/qim/vz/ws/risposte/get': leggi,
      '/zel/qim/vz/ws/risposte/listrispostepers': leggi,
      '/zel/qim/vz/ws/risposte/listRisposteConFiltro/list': get(
        '#codArea #codDomanda #idProfilo filtroAggiuntivo valoreFiltroAggiuntivo',
        ({ codArea, codDomanda, filtroAggiuntivo: campo, valoreFiltroAggiuntivo: valore }) =>
          risposte.di(codArea, codDomanda).filter((risposta) => risposta[campo as keyof typeof risposta] === valore),
      ),
    },
  }
}
