import { icone, type NomeIcona } from './icone'

/** What the server's icon classes mean, by a piece of their name; the first that fits counts. */
const SIGNIFICATI: [RegExp, NomeIcona][] = [
  [/terapi|farmac/, 'compressa'],
  [/allerg/, 'allergia'],
  [/sostanza|principioattivo/, 'sostanza'],
  [/gruppoatc/, 'gruppoAtc'],
  [/diari/, 'diario'],
  [/consegn/, 'consegna'],
  [/agenda|calendario/, 'agenda'],
  [/schedeprof|schedaprof/, 'scheda'],
  [/venos/, 'infusione'],
  [/cateter/, 'catetere'],
  [/cadut/, 'caduta'],
  [/avvers/, 'eventoAvverso'],
  [/contenzion/, 'contenzione'],
  [/lesion/, 'lesione'],
  [/infezion|infettiv/, 'infezione'],
  [/stomia/, 'stomia'],
  [/idric/, 'liquidi'],
  [/peg|nutrizion|aliment/, 'pasto'],
  [/pressione/, 'pressione'],
  [/heart|cardiaca/, 'cuore'],
  [/temperatura/, 'termometro'],
  [/respir/, 'polmoni'],
  [/^o2/, 'ossigeno'],
  [/diuresi/, 'diuresi'],
  [/peso/, 'peso'],
  [/altezza/, 'altezza'],
  [/glicemia/, 'glicemia'],
  [/alvo/, 'alvo'],
  [/sonno/, 'sonno'],
  [/mobilita/, 'mobilita'],
  [/comportamento/, 'comportamento'],
  [/cervello|neuro/, 'cervello'],
  [/parametri/, 'parametri'],
  [/obiettivo/, 'stetoscopio'],
  [/diagnosi|patolog/, 'patologia'],
  [/accertament/, 'accertamento'],
  [/familiar/, 'famiglia'],
  [/social/, 'gruppo'],
  [/biograf/, 'biografia'],
  [/anamnes/, 'ospite'],
  [/ausili|fisio|fkt/, 'ausilio'],
  [/icf/, 'corpo'],
  [/progett|pai/, 'obiettivo'],
  [/attivita/, 'attivita'],
  [/fascicolo/, 'fascicolo'],
  [/azioni/, 'azioni'],
  [/schede/, 'scala'],
  [/warning/, 'attenzione'],
]

/** The drawing for an icon class of the server, such as "icons-qim-90 icon-terapie". */
export function iconaMenu(classi: string | null | undefined): string {
  const nome = classi?.match(/\b(?:icon|prt)-([\w-]+)/)?.[1]?.toLowerCase() ?? ''
  return icone[SIGNIFICATI.find(([pezzo]) => pezzo.test(nome))?.[1] ?? 'documento']
}
