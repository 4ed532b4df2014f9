import { ControllerRegistrazione } from '@/view/zel-utils/registrazione/ControllerRegistrazione'
import { nonChieste, tutteLeVoci, type RecordSezioni, type Sezione } from '@/view/zel-utils/sezioni/sezioni'

/** What is written down on the day of admission, and at later revisions. */
export abstract class ControllerIngresso extends ControllerRegistrazione<RecordSezioni> {
  abstract readonly sezioni: readonly Sezione[]
  override lunga = true
  override convalidaManuale = true
  override fuocoSuNuovo = false
  override scriviSubito = false

  override nonChiesti(record: RecordSezioni) {
    return nonChieste(this.sezioni, record)
  }

  /** Some boxes are empty unless they are ticked; several answers of which none is given are an empty text. */
  override aRecord(record: RecordSezioni): object {
    const inviato = { ...record }
    for (const { name, tipo } of tutteLeVoci(this.sezioni)) {
      if (tipo === 'soloSi' && inviato[name] === 'F') inviato[name] = null
      if (tipo === 'piu') inviato[name] ??= ''
    }
    return inviato
  }
}
