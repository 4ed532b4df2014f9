import { leggi, ZelRootServer } from '@/data/http'
import { numero } from '@/data/RecordStore'
import type { Ospite } from '@/data/ZEL'
import { Messaggio } from '@/std/messaggi'
import { traduci } from '@/std/traduci'
import { ALTEZZA_MIN, PARAMETRI, type Misure } from '@/view/zel-utils/parametri/parametri'

type Corporatura = Pick<Misure, 'peso' | 'altezza' | 'bmi'>
interface Visita {
  readonly record: Corporatura
  readonly originale: Corporatura | null
  readonly ospite: Ospite | null
  aParte(cosa: string, leggi: () => unknown): Promise<void>
}

/** What it is called where it is read. */
export const BMI = 'BMI'

const { max: PESO_MAX } = PARAMETRI.peso
const { decimali: DECIMALI } = PARAMETRI.bmi
const altezzaPossibile = (altezza: number | null) => altezza === null || altezza >= ALTEZZA_MIN
const pesoPossibile = (peso: number | null) => peso === null || (peso >= 0 && peso <= PESO_MAX!)

/** The body-mass index, which the server works out from what the user writes of weight and height. */
export class Bmi {
  /** The weight and height that it was last asked for, and what it was: unless the user has written another one. */
  private ultima: Corporatura = { peso: null, altezza: null, bmi: null }
  private inArrivo: Promise<void> | undefined

  constructor(private readonly visita: Visita) {}

  /** Starts afresh with the BMI of the visit as it was loaded. */
  riparti({ peso, altezza, bmi } = this.visita.record) {
    this.ultima = { peso, altezza, bmi }
  }

  /** The user has left the field of the weight: one that nobody has is taken back. */
  async pesato() {
    const { record } = this.visita
    if (record.peso === this.ultima.peso || pesoPossibile(record.peso)) return this.aggiorna()
    await Messaggio('ATTENZIONE', `${traduci('PESO')} ${traduci('NON_VALIDO')}`)
    record.peso = record.bmi = null
    this.riparti(record)
  }

  /** Ends once the BMI is that of the weight and height on screen, or is not to be had. */
  aggiorna() {
    const { peso, altezza } = this.visita.record
    if (peso !== this.ultima.peso || altezza !== this.ultima.altezza) {
      Object.assign(this.ultima, { peso, altezza })
      this.inArrivo = this.visita.aParte(BMI, () => this.calcola())
    }
    return this.inArrivo
  }

  private async calcola() {
    const { ultima } = this
    const { record, originale, ospite } = this.visita
    const { peso, altezza } = record
    let bmi: number | null = null
    try {
      if (originale?.bmi && peso === originale.peso && altezza === originale.altezza) bmi = originale.bmi
      else if ((peso !== null || altezza !== null) && altezzaPossibile(altezza))
        bmi = await leggi<number | null>(`${ZelRootServer}/zel/qim/vz/ws/parametri/visite/bmi`, {
          idRicovero: ospite?.idRicovero,
          peso: peso ?? undefined,
          altezza: altezza ?? undefined,
        })
    } finally {
      // A late answer still goes to the visit that it is about, unless that has another weight by now. Without an answer the
      // former BMI, which was another weight's, does not stay; one that the user has written does.
      if (peso === record.peso && altezza === record.altezza && (bmi || record.bmi === ultima.bmi))
        record.bmi = ultima.bmi = numero(numero(bmi)?.toFixed(DECIMALI))
    }
  }
}
