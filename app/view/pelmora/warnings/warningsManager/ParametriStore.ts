import type { ParametroWarning } from '@/view/generali/listaOspiti/ListaOspitiMultiController'

const visita = (boxLabel: string, name: number): ParametroWarning => ({ boxLabel, name, inputValue: 'V' })
const pasti = (boxLabel: string, name: number): ParametroWarning => ({ boxLabel, name, inputValue: 'M' })
const evento = (boxLabel: string, inputValue: string): ParametroWarning => ({ boxLabel, inputValue })

/** What the board can show, in the order of its filters. */
export const PARAMETRI_WARNING: readonly ParametroWarning[] = [
  evento('ACCERTAMENTI', 'A'),
  pasti('ALIMENTAZIONE', 10),
  visita('ALVO', 10),
  evento('BILANCIO_IDRICO', 'B'),
  visita('BMI', 1220),
  evento('CADUTE', 'C'),
  evento('CATETERE', 'T'),
  visita('COMPORTAMENTO', 60),
  evento('CONTENZIONI', 'Z'),
  evento('CRISI_EPILETTICHE', 'E'),
  evento('DISFAGIA', 'D'),
  visita('DIURESI', 1030),
  evento('EVENTI_AVVERSI', 'N'),
  visita('FREQUENZA_CARDIACA', 1000),
  visita('FREQUENZA_RESPIRATORIA', 1070),
  visita('GLICEMIA', 1090),
  pasti('IDRATAZIONE', 20),
  evento('INFEZIONI', 'I'),
  visita('INR', 1240),
  evento('LESIONI', 'P'),
  visita('MOBILITA', 40),
  evento('NUTRIZIONI_ENTERALI', 'G'),
  visita('PESO', 1040),
  visita('DIASTOLICA_CLINO', 1110),
  visita('DIASTOLICA_ORTO', 1010),
  visita('SISTOLICA_CLINO', 1115),
  visita('SISTOLICA_ORTO', 1015),
  visita('SONNO', 70),
  visita('SPO2_ARIA_AMBIENTE', 1020),
  visita('SPO2_OSSIGENO_TERAPIA', 1080),
  evento('STOMIA', 'O'),
  visita('TEMPERATURA_CORPOREA', 1050),
  visita('TIPO_FREQUENZACARDIACA', 30),
  visita('TIPO_RESPIRAZIONE', 20),
]
