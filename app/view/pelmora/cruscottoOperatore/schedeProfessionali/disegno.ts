import { nomeColore } from '@/std/colori'
import { traduci } from '@/std/traduci'
import {
  AUTONOMIA,
  MALATTIE,
  modi,
  parti,
  PASTI,
  POSTI,
  SI,
  tintaDi,
  type Tinta,
} from '@/view/zel-utils/schedeProfessionali/Argomento'
import { figuraDi } from '@/view/zel-utils/schedeProfessionali/figure'
import { icone } from '@/view/zel-utils/icone/icone'
import type { ArgomentoBacheca, RispostaBacheca } from './bacheca'

/** One mark of a cell: a word, or a picture or a dot of a colour that says it. */
export interface Segno {
  testo: string
  tinta?: Tinta
  tracciato?: string
  colore?: string
  /** What its colour says stands below it in words: not everybody tells green from red. */
  scritto?: boolean
}

const siNo = (valore: number | null): Segno[] => [{ testo: valore === SI ? 'SI' : 'NO' }]

const doveMangia = (dettaglio: string | null): Segno[] =>
  parti(dettaglio, PASTI.length).flatMap((posto, i) => {
    if (posto === null) return []
    const { valore, icona } = POSTI.find(({ codice }) => codice === posto) ?? POSTI[1]!
    return { testo: `${traduci(PASTI[i]!)}: ${traduci(valore)}`, tracciato: icone[icona] }
  })

function pannolone(dettaglio: string | null): Segno[] {
  const [colore, misura] = parti(dettaglio, 2)
  return [...(colore ? [{ testo: nomeColore(colore), colore, scritto: true }] : []), ...(misura ? [{ testo: misura }] : [])]
}

function malattia(valore: number | null): Segno[] {
  if (!valore) return []
  const { valore: testo, tinta } = MALATTIE.find(({ codice }) => codice === valore) ?? MALATTIE.at(-1)!
  return [{ testo: traduci(testo), tinta }]
}

/** The picture of the topic, in the colour of its answer; answered 0 it gives way to the note. A disease is named beside it. */
function figura({ descrizione }: ArgomentoBacheca, risposta: RispostaBacheca): Segno[] {
  const { valore, noteSkProf } = risposta
  if (valore === 0 && noteSkProf) return []
  const grado = modi(risposta).autonomia && AUTONOMIA.find(({ codice }) => codice === valore)
  const disegno = { tinta: tintaDi(valore, false), tracciato: icone[figuraDi(descrizione)] }
  return [grado ? { ...disegno, testo: traduci(grado.valore), scritto: true } : { ...disegno, testo: '' }]
}

/** What a cell of the board shows of an answer, from left to right. */
export function disegno(argomento: ArgomentoBacheca, risposta: RispostaBacheca): Segno[] {
  const come = modi(risposta)
  const { valore, dettaglio } = risposta
  return [
    ...(come.siNo ? siNo(valore) : []),
    ...(come.pasti ? doveMangia(dettaglio) : []),
    ...(come.pannolone ? pannolone(dettaglio) : []),
    ...(come.malattia ? malattia(valore) : []),
    ...(risposta.icona && (come.autonomia || come.malattia) ? figura(argomento, risposta) : []),
  ]
}
