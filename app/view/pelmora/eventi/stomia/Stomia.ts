import { data, numero, testo, type RecordDi } from '@/data/RecordStore'
import { posizionamento } from '@/view/pelmora/eventi/ControllerEvento'
import { NOTE, perCodice, SOLO_NOTE, type Griglia } from '@/view/pelmora/eventi/Griglia'

export const SERVIZI = '/zel/qim/vz/ws/eventi/stomia'
/** The area of the answer catalogue with this screen's questions. */
export const AREA = 14

export const stomia = {
  id: numero,
  codOspite: numero,
  ...posizionamento,
  motivazione: numero,
  tipo: numero,
  noteMotivazioni: testo,
  dataFine: data,
  motivoRimozione: numero,
  note: testo,
}
export type Stomia = RecordDi<typeof stomia>

export const griglie: Griglia[] = [
  { nome: 'MONITORAGGIO', ref: 'BtnEditMonitoraggio', servizio: 'monitoraggio', ...SOLO_NOTE },
  {
    nome: 'MEDICAZIONI',
    ref: 'BtnEditMedicazioni',
    servizio: 'medicazioni',
    corpo: { TIPO: 'tipoFormatted', TEMPI: 'tempiFormatted', NOTE: 'note' },
    campi: {
      tipo: { campo: 'Scelta', label: 'TIPO', leggi: perCodice(AREA, 40), required: true },
      tempi: { campo: 'Scelta', label: 'TEMPI', leggi: perCodice(AREA, 70), required: true },
      note: NOTE,
    },
  },
  {
    nome: 'RIVALUTAZIONE',
    ref: 'BtnEditRivalutazione',
    servizio: 'sostituzioni',
    corpo: { MOTIVO: 'motivoFormatted' },
    campi: { motivo: { campo: 'Scelta', label: 'MOTIVO', leggi: perCodice(AREA, 50), required: true } },
  },
]
