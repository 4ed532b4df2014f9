import { ZelRootServer } from '@/data/http'
import { diversi } from '@/std/differenze'
import { leggiCondivisa } from '@/std/servizi'
import { unisci } from '@/std/unione'
import type { Voce } from '@/view/store/Elenchi'
import { bozzaDi, type Argomento, type Bozza } from './argomenti'

/** A topic with what is being written about it. */
export interface Scritto {
  argomento: Argomento
  bozza: Bozza
}
/** All that is written about an area's topics, value by value: two people may have changed different ones. */
export type Valori = Record<string, unknown>

/** The values of a topic, each with its name on screen. */
const CAMPI = {
  valore: '',
  note: 'NOTE_AGGIUNTIVE',
  colazione: 'COLAZIONE',
  pranzo: 'PRANZO',
  cena: 'CENA',
  tipo: 'TIPO',
  misura: 'MISURA_PANNOLONE',
}
type Campo = keyof typeof CAMPI
const nomeDi = ({ idImpostaz }: Argomento, campo: Campo) => `${idImpostaz} ${campo}`

export function valoriDi(scritti: readonly Scritto[]): Valori {
  return Object.fromEntries(
    scritti.flatMap(({ argomento, bozza: { valore, note, pasti, pannolone } }) => {
      const [[colazione, pranzo, cena], [tipo, misura]] = [pasti, pannolone]
      const valori = Object.entries({ valore, note, colazione, pranzo, cena, tipo, misura })
      return valori.map(([campo, suo]) => [nomeDi(argomento, campo as Campo), suo])
    }),
  )
}

function bozzaCon(valori: Valori, argomento: Argomento): Bozza {
  const di = <V>(campo: Campo) => (valori[nomeDi(argomento, campo)] ?? null) as V | null
  return {
    valore: di<number>('valore'),
    note: di<string>('note'),
    pasti: [di('colazione'), di('pranzo'), di('cena')],
    pannolone: [di('tipo'), di('misura')],
  }
}

/** The colours that tell pads apart. */
export const leggiColori = () => leggiCondivisa<Voce[] | null>(`${ZelRootServer}/zel/qim/vz/ws/attivita/aree/colori/cbox`)

/**
 * Brings what is written here together with what the server says of the topics by now. Where somebody else has changed the same
 * value, the user decides; what comes back from saves that got no answer, the `perse`, was nobody else. Nothing comes back when the
 * user would rather look at the card again.
 */
export async function accogli(scritti: readonly Scritto[], ora: readonly Argomento[], perse: readonly Valori[]) {
  const comeOra = ({ argomento }: Scritto) => ora.find(({ idImpostaz }) => idImpostaz === argomento.idImpostaz) ?? argomento
  const sui = valoriDi(scritti.map((scritto) => ({ ...scritto, bozza: bozzaDi(comeOra(scritto)) })))
  const base = valoriDi(scritti.map(({ argomento }) => ({ argomento, bozza: bozzaDi(argomento) })))
  for (const [nome, suo] of Object.entries(sui))
    if (perse.some((persa) => nome in persa && !diversi(persa[nome], suo))) base[nome] = suo

  const miei = valoriDi(scritti)
  const uniti = Object.fromEntries(Object.keys(miei).map((nome) => [nome, unisci(base[nome], miei[nome], sui[nome])]))
  return scritti.map(({ argomento }) => bozzaCon(uniti, argomento))
}
