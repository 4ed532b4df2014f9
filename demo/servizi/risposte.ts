import { get, type Argomento } from '../motore'
import type { Struttura } from '../struttura'

/** Questions that some forms ask for by name. */
const PER_NOME: Record<string, [codArea: number, codDomanda: number]> = { respiro: [90, 1], alvo: [90, 2] }

/** The answer catalogue. */
export default ({ risposte }: Struttura): Argomento => {
  const leggi = get('#codArea #codDomanda #idProfilo', ({ codArea, codDomanda }) => risposte.di(codArea, codDomanda))
  return {
    servizi: {
      '/zel/qim/vz/ws/risposte/get': get('#codArea? #codDomanda? sid? #idProfilo', ({ codArea, codDomanda, sid }) => {
        const [area, domanda] = PER_NOME[sid ?? ''] ?? [codArea ?? 0, codDomanda ?? 0]
        return risposte.di(area, domanda)
      }),
      '/zel/qim/vz/ws/risposte/listrispostepers': leggi,
      '/zel/qim/vz/ws/risposte/listRisposteConFiltro/list': get(
        '#codArea #codDomanda #idProfilo filtroAggiuntivo valoreFiltroAggiuntivo',
        ({ codArea, codDomanda, filtroAggiuntivo: campo, valoreFiltroAggiuntivo: valore }) =>
          risposte.di(codArea, codDomanda).filter((risposta) => risposta[campo as keyof typeof risposta] === valore),
      ),
    },
  }
}
