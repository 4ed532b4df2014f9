import { ControllerGenSchedeVal, type RecordScheda } from '@/view/zel-utils/componenti/all/ControllerGenSchedeVal'

/** Scales whose total is worked out on screen and goes nowhere: no band is known for it, and no validity is proposed. */
export abstract class ControllerSenzaTotale<T extends RecordScheda> extends ControllerGenSchedeVal<T> {
  override conFasce = false
  override validitaProposta = false

  /** Their services want the id as a text. */
  override aRecord(record: T): object {
    return { ...record, id: String(record.id) }
  }
  /** What was annulled stays on screen. */
  override dopoAnnulla(idTestata: number) {
    return this.aggiornaStore({ idTestata })
  }
}
