import { reactive } from 'vue'
import { ZelRootServer, type Parametri } from '@/data/http'
import { leggiCondivisa } from '@/std/servizi'

/** An entry of a choice list; `extra` "T" sets it off from the others. */
export interface Luogo {
  codice: number
  valore: string
  extra?: string | null
}

const leggiLuoghi = async (quali: string, parametri?: Parametri) =>
  (await leggiCondivisa<Luogo[] | null>(`${ZelRootServer}/zel/qim/vz/ws/genOsp/${quali}/search`, parametri)) ?? []

export const leggiSedi = () => leggiLuoghi('sedi')
export const leggiReparti = (sede?: number) => leggiLuoghi('reparti', { sede })
export const leggiStanze = (sede: number, reparto: number) => leggiLuoghi('stanze', { sede, reparto })

/** The choice of a site, and then of one of its wards. */
export class SceltaLuogo {
  /** Nothing as long as they are on their way. */
  sedi: readonly Luogo[] | null = null
  reparti: readonly Luogo[] | null = null
  sede: number | null = null
  reparto: number | null = null

  constructor() {
    return reactive(this)
  }

  /** The only site there is needs no choice. */
  get sedeUnica() {
    return this.sedi?.length === 1
  }

  async caricaSedi() {
    this.sedi = await leggiSedi()
    if (this.sedeUnica && !this.sede) await this.scegliSede(this.sedi[0]!.codice)
  }

  /** The wards of the former site are gone at once, and with them the one chosen. */
  async scegliSede(sede: number | null, reparto: number | null = null) {
    Object.assign(this, { sede, reparto, reparti: null })
    if (!sede) return
    const reparti = await leggiReparti(sede)
    if (this.sede === sede) this.reparti = reparti
  }
}
