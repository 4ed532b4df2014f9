import { nonChieste, tutteLeVoci, type RecordSezioni, type Sezione } from '@/view/zel-utils/sezioni/sezioni'
import { ControllerAnamnesi } from './ControllerAnamnesi'

/** A long form whose fields stand in a table of sections, most of them shown as the profile's settings say. */
export abstract class ControllerSezioni extends ControllerAnamnesi<RecordSezioni> {
  abstract readonly sezioni: readonly Sezione[]
  /** The area of the answer catalogue that its questions belong to. */
  abstract readonly area: number
  override lunga = true

  mostraSezione({ gruppo }: Sezione): boolean {
    return !gruppo || this.gruppi.has(gruppo)
  }

  override nonChiesti(record: RecordSezioni) {
    return nonChieste(this.sezioni, record)
  }

  /** A question that takes several answers is not sent when it has none. */
  override aRecord(record: RecordSezioni): object {
    const vuote = new Set(tutteLeVoci(this.sezioni).flatMap(({ tipo, name }) => (tipo === 'piu' && !record[name] ? name : [])))
    return Object.fromEntries(Object.entries(record).filter(([nome]) => !vuote.has(nome)))
  }
}
