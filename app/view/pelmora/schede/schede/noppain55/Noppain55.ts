import type { VocePastiglia } from '@/view/zel-utils/campi/Pastiglie.vue'
import { risposta } from '@/view/zel-utils/schede/domande'
import { STIMA } from '@/view/pelmora/schede/schede/noppain/Noppain'

/** How strong the pain was at its worst: a level of the shorter scale at every second degree. */
export const STIMA_55: readonly VocePastiglia[] = Array.from({ length: 11 }, (_, grado) =>
  risposta(grado, grado % 2 ? undefined : STIMA[grado / 2]!.label),
)
