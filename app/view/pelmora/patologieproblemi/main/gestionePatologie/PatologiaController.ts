import { numero, spunta, testo, type RecordDi } from '@/data/RecordStore'
import { avviso } from '@/std/messaggi'
import type { PatologiaIcd } from '@/view/zel-utils/patologie/Icd'
import { voce, VoceController } from './Voce'

const patologia = {
  ...voce,
  patologia: (scelta: unknown) => (scelta ?? null) as PatologiaIcd | null,
  malattiaInfettiva: spunta,
  malattiaTrasmissibile: spunta,
  icpc: testo,
  ordine: numero,
}

export class PatologiaController extends VoceController<RecordDi<typeof patologia>> {
  protected readonly forma = patologia

  override suCambio(campo: string) {
    super.suCambio(campo)
    const { record } = this
    if (campo === 'patologia' && record.patologia) record.descrizionePatologia = record.patologia.descrizione
  }

  daSalvare() {
    const { patologia: scelta, ...campi } = this.record
    if (scelta) return { ...campi, icd: scelta.icd, tipo: 'P', idProblemiPatologia: null }
    avviso('Selezionare una patologia')
    return false
  }
}
