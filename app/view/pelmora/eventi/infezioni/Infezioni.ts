import { data, numero, testo, type RecordDi } from '@/data/RecordStore'
import { SOLO_NOTE, type Griglia } from '@/view/pelmora/eventi/Griglia'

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

export const griglie: Griglia[] = [
  { nome: 'ESAMI', ref: 'BtnEditEsami', servizio: 'esami', ...SOLO_NOTE },
  {
    nome: 'EVOLUZIONE',
    titolo: 'MONITORAGGIO_EVOLUZIONE_CLINICA',
    ref: 'BtnEditEvoluzione',
    servizio: 'monitor',
    ...SOLO_NOTE,
  },
]
