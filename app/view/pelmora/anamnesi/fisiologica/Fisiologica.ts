import {
  breve,
  fino,
  giorno,
  nota,
  piu,
  scelta,
  siONo,
  spuntata,
  unaDi,
  type RecordSezioni,
  type Sezione,
  type Voce,
} from '@/view/zel-utils/sezioni/sezioni'

const sezione = (gruppo: string, titolo: string | undefined, ...voci: Voce[]): Sezione => ({ gruppo, titolo, voci })
const misura = (name: string, label: string, unita: string): Voce => ({
  tipo: 'numero',
  name,
  label,
  unita,
  max: 999.99,
  decimali: 2,
})
const nascosta = (name: string): Voce => ({ tipo: 'nascosta', name })

const apgar = (name: string, label: string): Voce => ({
  tipo: 'elenco',
  name,
  label,
  opzioni: Array.from({ length: 10 }, (_, i) => ({ codice: i + 1, valore: String(i + 1) })),
})

const fuma = ({ fuma: risposta }: RecordSezioni) => risposta === 'T'

export const FISIOLOGICA: readonly Sezione[] = [
  sezione('ALVO', 'ALVO', scelta('alvo', 20), nota('noteAlvo')),
  sezione('DIURESI', 'DIURESI', scelta('diuresi', 40), nota('noteDiuresi')),
  sezione('SONNO', 'SONNO', scelta('sonno', 70), nota('noteSonno')),
  sezione('INCONTINENZA_URI', 'INCONTINENZA_URINARIA', scelta('incontinenzaDiur', 50), nota('noteIncontinenzaDiur')),
  sezione(
    'CATATERE_DAL',
    'CATETERE',
    spuntata('catetereVesc', 'CATETERE_VESCICALE'),
    giorno('catetereVescDal', 'DAL'),
    nota('noteCatetere'),
  ),
  sezione('INCONTINENZA_FEC', 'INCONTINENZA_FECALE', scelta('incontinenzaFec', 30), nota('noteIncontinenzaFec')),
  sezione(
    'ANO_PRETERNATURALE',
    'ANO_PRETERNATURALE',
    spuntata('incontinenzaPreternat', 'Presente'),
    nota('incontinenzaPreternatNote'),
  ),
  sezione('DIGESTIONE', 'DIGESTIONE', scelta('digestione', 60), nota('noteDigestione')),
  sezione('GRAVIDANZA', 'GRAVIDANZA', scelta('gravidanza', 150), nota('gravidanzaNote')),
  {
    ...sezione(
      'PARTO',
      'PARTO',
      piu('parto', 160),
      nota('partoNote'),
      siONo('partoGemellare', 'Gemellare:'),
      unaDi('partoDecorsoGravidanza', 'Decorso della gravidanza:', 'REGOLARE', 'COMPLICATO'),
    ),
    sezioni: [
      {
        titolo: 'NOTE_SUL_PARTO',
        voci: [
          siONo('partoaTermine', 'PARTO_A_TERMINE'),
          nascosta('partoSettimane'),
          nascosta('partoGiorni'),
          unaDi('partoTipo', 'TIPO_PARTO', 'EUTOCICO', 'DISTOCICO'),
        ],
      },
    ],
  },
  sezione(
    'PAR_ANTROPOMETRICI',
    'PARAMETRI_ANTRO_NASCITA',
    misura('paramAntroPeso', 'PESO', 'KG'),
    misura('paramAntroLunghezza', 'LUNGHEZZA', 'CM'),
    misura('paramAntroCranio', 'CIRCONFERENZA_CRANICA', 'CM'),
    nota('paramAntroNote'),
  ),
  sezione('APGAR', 'APGAR', apgar('indiceApgar1', 'A_1_MIN'), apgar('indiceApgar2', 'A_5_MIN')),
  sezione('ALLATTAMENTO', 'ALLATTAMENTO', scelta('allattamento', 170), nota('allattamentoNote')),
  sezione('SVEZZAMENTO', 'SVEZZAMENTO', nota('svezzamentoEpoca', 'NOTE_EPOCA'), nota('svezzamentoModalita', 'NOTE_MODALITA')),
  sezione(
    'ACCRESCIMENTO',
    'ACCRESCIMENTO_STAT_PONDERALE',
    unaDi('accrescimentoPonderale', undefined, 'REGOLARE', 'RALLENTATO', 'ALTRO'),
    nota('accrescimentoPonderaleNote'),
  ),
  sezione(
    'VACCINAZIONI',
    'VACCINAZIONI',
    unaDi('vaccinazioni', undefined, 'DI_LEGGE', 'FACOLTATIVE'),
    nota('vaccinazioniComplicazioni', 'EVENTUALI_COMPLICAZIONI'),
  ),
  sezione(
    'SVILUPPO_PM',
    'SVILUPPO_POSTURO_MOTORIO',
    unaDi('sviluppoMotorio', undefined, 'REGOLARE', 'RALLENTATO'),
    fino(99, 'sviluppoMotorioCtrlCapo', 'CONTROLLO_CAPO_MESI'),
    fino(99, 'sviluppoMotorioSeduta', 'STAZIONE_SEDUTA_MESI'),
    fino(99, 'sviluppoMotorioSpostamento', 'SPOSTAMENTO_TERRA_MESI'),
    fino(99, 'sviluppoMotorioEretta', 'STAZIONE_ERETTA_MESI'),
    fino(99, 'sviluppoMotorioDeambulazione', 'DEAMBULAZIONE_AUTONOMA_MESI'),
    nota('sviluppoMotorioNote'),
  ),
  sezione(
    'PRIMI_ATTI_PM',
    'PRIMI_ATTI_PSICOMOTORI',
    nota('linguaggioNote', 'LINGUAGGIO'),
    nota('stazioneNote', 'STAZIONE_ERETTA_DEAMB'),
    nota('sfintericoNote', 'CONTROLLO_SFINTERICO_URIFEC'),
    nota('scolaritaNote', 'NOTE_SCOLARITA'),
  ),
  sezione('ETA_SVILUPPO_SESSUALE', 'SVILUPPO_SESSUALE', fino(99, 'etaSvilSessuale', 'ETA', 'ANNI'), nota('svilSessualeNote')),
  sezione(
    'ETA_MENOPAUSA',
    'MENOPAUSA',
    fino(99, 'menopausaEta', 'ETA_MENOPAUSA'),
    spuntata('abortiSiNo', 'ABORTI'),
    fino(99, 'abortiNum', 'N_ABORTI'),
    nota('noteAborti', 'NOTE_ABORTI'),
  ),
  sezione(
    'PROFESSIONE_PREV',
    'PROFESSIONE_PREV',
    scelta('lavoroOccupazionePrevalente', 10),
    nota('noteLavoro', 'NOTE_PROFESSIONE'),
  ),
  sezione('IN_PENSIONE', 'PENSIONE', spuntata('inPensione', 'IN_PENSIONE'), fino(99, 'lavoroEtaPensione', 'ETA_PENSIONE')),
  sezione(
    'FIGLI',
    'FIGLI',
    fino(99, 'figliM', 'N_FIGLI_M'),
    fino(99, 'figliF', 'N_FIGLI_F'),
    spuntata('figliDec', 'FIGLI_DECEDUTI'),
    fino(99, 'figliDecNum', 'N_FIGLI_DECEDUTI'),
    nota('noteFigli'),
  ),
  sezione(
    'FUMA',
    'ABITUDINI_FUMO',
    siONo('fuma'),
    { ...breve(30, 'fumaQuanto', 'QUANTO'), se: fuma },
    { ...breve(30, 'fumaDaQuando', 'DA_QUANDO'), se: fuma },
    { ...breve(30, 'fumaHaSmesso', 'HA_SMESSO_DA'), se: (record) => !fuma(record) },
    nota('fumaNote'),
  ),
  sezione('CAFFE', 'CAFFE', scelta('caffe', 80), nota('caffeNote')),
  sezione(
    'ALCOOL',
    'ALCOOL',
    scelta('consAlcool', 90),
    breve(30, 'consAlcoolSmesso', 'HA_SMESSO_CONSUMO_ALCOOL_DA'),
    nota('consAlcoolNote'),
  ),
  sezione('ABITUDINI_ALIMENTARI', 'ALIMENTAZIONE', scelta('alimentazione', 100), nota('noteAlimentazione')),
  sezione('USO_DROGHE', 'DROGHE', piu('idDroghe', 200), nota('noteDroghe')),
  sezione('ATTIVITA_SESSUALI', undefined, nota('noteAttSessuale', 'NOTE_ATT_SESSUALE')),
  sezione('CICLO', 'CICLO', fino(999, 'menarca', 'ETA_MENARCA'), breve(30, 'flusso', 'FLUSSO'), nota('cicloNote')),
  sezione(
    'MILITARE',
    'MILITARE',
    spuntata('militare', 'LEVA_MILITARE'),
    spuntata('visitaLeva', 'VISITA_DI_LEVA'),
    nota('militareNote'),
  ),
  sezione('SVILUPPO_PSICOFISICO', undefined, nota('sviluppoPsicofisico', 'SVILUPPO_PSICOFISICO')),
  { voci: [nota('note')] },
]

/** The groups that are not asked of men. */
export const FEMMINILI = new Set(['ETA_MENOPAUSA', 'CICLO'])
