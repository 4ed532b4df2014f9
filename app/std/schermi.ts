import type { Component } from 'vue'

const moduli = import.meta.glob<{ default: Component }>('../view/**/*.vue')

const CARTELLE: Record<string, string> = { Generali: 'generali', VZ: 'pelmora', ZelUtils: 'zel-utils' }

/** What fetches the file of a class: `VZ.eventi.cadute.Cadute` is `pelmora/eventi/cadute/Cadute.vue`. */
export function caricatore(classe: string) {
  const [spazio = '', ...percorso] = classe.split('.')
  return moduli[`../view/${CARTELLE[spazio]}/${percorso.join('/')}.vue`]
}

export const esisteVideata = (classe: string) => caricatore(classe) !== undefined
