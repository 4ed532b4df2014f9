import type { NomeIcona } from '@/view/zel-utils/icone'

/** How the kinds of an activity's outcome look: performed, not performed, denied. */
export const ESITI: Record<string, { icona: NomeIcona; colore: string }> = {
  T: { icona: 'pollice', colore: 'var(--verde)' },
  F: { icona: 'polliceVerso', colore: 'var(--rosso)' },
  X: { icona: 'negato', colore: 'var(--arancio)' },
}
