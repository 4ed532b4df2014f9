import { shallowReactive } from 'vue'

export interface Pagine<R = unknown> {
  readonly righe: readonly R[]
  readonly fase: 'ferma' | 'carica' | 'finita'
  /** Starts afresh, with what the list is now to show. */
  ricarica: () => Promise<void>
  /** Reads the next page, unless one is on its way or there is none. */
  altre: () => Promise<void>
}

/**
 * A list that a service answers page by page. There is another page as long as the last one was whole; `FineLista` asks for
 * it when the user gets near the end.
 */
export function usaPagine<R>(
  leggiPagina: (firstResult: number, maxResults: number) => Promise<readonly R[]>,
  maxResults = 10,
): Pagine<R> {
  let giro = 0
  const pagine = shallowReactive({
    righe: [] as readonly R[],
    fase: 'ferma' as Pagine['fase'],
    ricarica() {
      giro++
      pagine.righe = []
      pagine.fase = 'ferma'
      return pagine.altre()
    },
    async altre() {
      if (pagine.fase !== 'ferma') return
      const mio = giro
      pagine.fase = 'carica'
      let fase: Pagine['fase'] = 'ferma'
      try {
        const nuove = await leggiPagina(pagine.righe.length, maxResults)
        // The list may have started afresh meanwhile: these rows are no part of it.
        if (mio !== giro) return
        pagine.righe = [...pagine.righe, ...nuove]
        if (nuove.length !== maxResults) fase = 'finita'
      } finally {
        if (mio === giro) pagine.fase = fase
      }
    },
  })
  return pagine
}
