import type { NomeIcona } from '@/view/zel-utils/icone/icone'

/** How the kinds of an activity's outcome look: performed, not performed, denied. */
export const ESITI: Record<string, { nome: string; icona: NomeIcona; colore: string }> = {
  T: { nome: 'Eseguita', icona: 'pollice', colore: 'var(--verde)' },
  F: { nome: 'Non eseguita', icona: 'polliceVerso', colore: 'var(--rosso)' },
  X: { nome: 'Rifiutata', icona: 'negato', colore: 'var(--arancio)' },
}
