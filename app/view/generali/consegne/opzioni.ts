import type { OpzioneConsegna, ParametriConsegna } from '@/view/zel-utils/registrazione/Consegna'

/** A choice that is not shown is kept with the handover all the same. */
export type OpzioneMostrata = OpzioneConsegna & { nascosta?: boolean }

/** What a handover can be marked with: the choices of the screen that it is about, then the common ones. */
export function opzioniConsegna(parametri: ParametriConsegna = {}): OpzioneMostrata[] {
  const { filtriPerson, hideFiltriBase, showAllegati, campiNascosti = [] } = parametri
  const comuni = [
    { name: 'allegati', label: 'ALLEGATI', nascosta: !showAllegati },
    { name: 'eventoEvidenzia', label: 'DA_EVIDENZIARE' },
  ]
  const tutte: OpzioneMostrata[] = [...(filtriPerson?.() ?? []), ...(hideFiltriBase ? [] : comuni)]
  return tutte.map((opzione) => ({ ...opzione, nascosta: opzione.nascosta || campiNascosti.includes(opzione.name) }))
}
