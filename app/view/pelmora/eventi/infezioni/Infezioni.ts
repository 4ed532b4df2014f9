import { data, numero, testo, type RecordDi } from '@/data/RecordStore'
import type { Griglia } from '@/view/pelmora/eventi/Griglia'

export const SERVIZI = '/zel/qim/vz/ws/eventi/infezioni'

export const infezione = {
  id: numero,
  codOspite: numero,
  dataInizio: data,
  sintomatologia: testo,
  sede: numero,
  noteSede: testo,
  dataFine: data,
  note: testo,
}
export type Infezione = RecordDi<typeof infezione>

const nota = { corpo: { NOTE: 'note' }, campi: { note: { campo: 'Testo' as const, label: 'NOTE', righe: 4 } } }

export const griglie: Griglia[] = [
  { nome: 'ESAMI', ref: 'BtnEditEsami', servizio: 'esami', ...nota },
  {
    nome: 'EVOLUZIONE',
    titolo: 'MONITORAGGIO_EVOLUZIONE_CLINICA',
    ref: 'BtnEditEvoluzione',
    servizio: 'monitor',
    ...nota,
  },
]
