import { computed } from 'vue'
import { adesso } from '@/std/oggi'
import { selezioneIntera } from './selezioneIntera'
import type { usaCampo } from './usaCampo'

/** How a date or a time is written. */
interface Scrittura {
  esempio: string
  segno: string
  /** With which digit the day and the month, or the hour, can begin at most: a 4 is all of the 4th. */
  prime: readonly number[]
}
export const GIORNO: Scrittura = { esempio: 'gg/mm/aaaa', segno: '/', prime: [3, 1] }
export const ORARIO: Scrittura = { esempio: 'oo:mm', segno: ':', prime: [2] }

/** What was typed, with its signs: 0512, 5.12. and 5/12/ are all 05/12/. */
function conSegni(testo: string, { segno, prime }: Scrittura) {
  const parti = ['']
  for (const carattere of testo) {
    const i = parti.length - 1
    const cifra = /\d/.test(carattere)
    if (cifra || (parti[i] && i === prime.length)) parti[i] += carattere
    if (i === prime.length) continue
    if (parti[i] && (!cifra || Number(parti[i]) > prime[i]!)) parti[i] = parti[i]!.padStart(2, '0')
    if (parti[i]!.length === 2) parti.push('')
  }
  return parti.join(segno)
}

/** Whoever writes the year with two digits means the one that is no more than this many years ahead. */
const AVANTI = 20

/** The date with its century, for a year such as 26. With 19 or 20 a whole year was begun, and is not finished. */
function conSecolo(testo: string, avanti: number) {
  const anno = /\/(?!19|20)(\d\d)$/.exec(testo)?.[1]
  if (!anno) return testo
  const limite = adesso().getFullYear() + avanti
  return `${testo.slice(0, -2)}${limite - ((limite - Number(anno)) % 100)}`
}

/**
 * A date or a time, typed as people write it. The browser's own controls take it, and some show it, in the language of the device,
 * where 3/5 may be the 5th of March: of these only the calendar is used, and a phone's own way to choose.
 */
export function usaQuando<V extends Date | string>(
  { valore, scritto, scrivi, bloccato, attributi }: ReturnType<typeof usaCampo<V | null>>,
  scrittura: Scrittura,
  come: {
    /** The value as people write it. */
    testo: (valore: V) => string
    /** Undefined while it is no value yet. */
    leggi: (testo: string) => V | undefined
  },
  /** It tells of days gone by: no year lies ahead. */
  passato = () => false,
) {
  const testo = () => (valore.value === null ? '' : come.testo(valore.value))
  const intera = selezioneIntera()
  /** What it held when the user came to it. */
  let trovato: { valore: V | null } | undefined
  /** It holds a value that may have been passed through only: what depends on it follows once the user has finished. */
  let diPassaggio = false

  function dai(nuovo: V | null, passa = false) {
    diPassaggio = passa
    scrivi(nuovo, passa)
  }

  /** Follows what is typed. Whoever leaves the field, or presses Enter, has finished. */
  function digita(evento: Event) {
    const controllo = evento.target as HTMLInputElement
    const { value, selectionEnd } = controllo
    const lascia = evento.type !== 'input'
    // Signs come by themselves while one goes on writing, not while one corrects.
    const avanti = selectionEnd === value.length && !(evento as InputEvent).inputType?.startsWith('delete')
    let nuovo = lascia || avanti ? conSegni(value.trimEnd(), scrittura) : value
    if (lascia) nuovo = conSecolo(nuovo, passato() ? 0 : AVANTI)
    const letto = nuovo ? come.leggi(nuovo) : null
    if (lascia && (scritto.value === null || letto === undefined)) {
      if (diPassaggio) dai(valore.value)
      // A value that has to stay was deleted, and shows again.
      if (scritto.value === null) controllo.value = testo()
      return
    }
    scritto.value = letto === undefined ? nuovo : null
    if (nuovo !== value) controllo.value = nuovo
    if (letto !== undefined) dai(letto, !lascia && !avanti)
    // With the day typed first, the date had another month and year for a moment: nobody meant that one.
    else if (trovato && trovato.valore !== valore.value) dai(trovato.valore, true)
  }

  return {
    digita,
    quando: computed(() => ({
      ...attributi.value,
      ...intera,
      onFocus(evento: FocusEvent) {
        trovato = { valore: valore.value }
        intera.onFocus(evento)
      },
      value: scritto.value ?? testo(),
      inputmode: 'numeric' as const,
      autocomplete: 'off',
      size: 1,
      placeholder: bloccato.value ? undefined : scrittura.esempio,
      readonly: bloccato.value,
    })),
    /** What the device's own way to choose needs. */
    calendario: computed(() => ({ per: attributi.value.id, tabindex: -1, onBlur: attributi.value.onBlur })),
    /** Takes what was chosen there. */
    scegli(scelto: V | null) {
      scritto.value = null
      dai(scelto)
    },
  }
}
