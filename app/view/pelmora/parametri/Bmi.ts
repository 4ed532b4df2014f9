import { leggi, ZelRootServer } from '@/data/http'
import { numero } from '@/data/RecordStore'
import type { Ospite } from '@/data/ZEL'
import { Messaggio, mostraErrore } from '@/std/messaggi'
import { traduci } from '@/std/traduci'
import { PARAMETRI, type Misure } from '@/view/zel-utils/parametri/parametri'

type Corporatura = Pick<Misure, 'peso' | 'altezza' | 'bmi'>
interface Visita {
  readonly record: Corporatura
  readonly originale: Corporatura | null
  readonly ospite: Ospite | null
}

const pesoPossibile = (peso: number | null) => peso === null || (peso >= 0 && peso <= PARAMETRI.peso.max!)

/** The body-mass index, which the server works out from what the user writes of weight and height. */
export class Bmi {
  /** The weight and height that it belongs to. */
  private peso: number | null = null
  private altezza: number | null = null
  private inArrivo: Promise<void> | undefined

  constructor(private readonly visita: Visita) {}

  /** It is the one of the visit as loaded. */
  riparti({ peso, altezza } = this.visita.record) {
    Object.assign(this, { peso, altezza })
  }

  /** The user has left the field of the weight: one that nobody has is taken back. */
  async pesato() {
    const { record } = this.visita
    if (record.peso === this.peso || pesoPossibile(record.peso)) return this.aggiorna()
    await Messaggio('ATTENZIONE', `${traduci('PESO')} ${traduci('NON_VALIDO')}`)
    record.peso = record.bmi = null
    this.riparti(record)
  }

  /** Ends once the BMI is that of the weight and height on screen. */
  aggiorna() {
    const { peso, altezza } = this.visita.record
    if (peso !== this.peso || altezza !== this.altezza) {
      this.riparti()
      this.inArrivo = this.calcola()
    }
    return this.inArrivo
  }

  private async calcola() {
    const { record, originale, ospite } = this.visita
    const { peso, altezza } = record
    if (peso === originale?.peso && altezza === originale.altezza) record.bmi = originale.bmi
    else if (peso === null && altezza === null) record.bmi = null
    else
      try {
        const bmi = await leggi<number | null>(`${ZelRootServer}/zel/qim/vz/ws/parametri/visite/bmi`, {
          idRicovero: ospite?.idRicovero,
          peso: peso ?? undefined,
          altezza: altezza ?? undefined,
        })
        // A late answer still goes to the visit that it is about, unless that has another weight by now.
        if (bmi && peso === record.peso && altezza === record.altezza) record.bmi = numero(bmi)
      } catch (errore) {
        mostraErrore(errore)
      }
  }
}
