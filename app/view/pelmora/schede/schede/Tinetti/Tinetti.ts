import { numero, testo, valore, type RecordDi } from '@/data/RecordStore'
import { campiRisposte, risposta, type Domanda } from '@/view/zel-utils/schede/domande'

/** A question with its answers, worth 0, 1 and 2 in this order. */
const domanda = <K extends string>(name: K, numeroDomanda: string, ...risposte: number[]): Domanda<K> => ({
  name,
  label: `TINETTIAND_DOMANDA${numeroDomanda}`,
  itemsCfg: risposte.map((quale, punti) => risposta(String(punti), `TINETTIAND_RISPOSTA${quale}`)),
})

export const ANDATURA = [
  { domande: [domanda('andInizioDeamb', '1', 1, 2)] },
  {
    titolo: 'TINETTIAND_TITOLO',
    domande: [
      domanda('andLunghPassoDx', '3.1', 3, 4),
      domanda('andAltezzaPassoDx', '3.2', 5, 6),
      domanda('andLunghPassoSx', '4.1', 7, 8),
      domanda('andAltezzaPassoSx', '4.2', 9, 10),
    ],
  },
  {
    domande: [
      domanda('andSimmetria', '5', 11, 12),
      domanda('andContinuitaPasso', '6', 13, 14),
      domanda('andTraiettoria', '7', 15, 16, 17),
      domanda('andTronco', '8', 18, 19, 20),
      domanda('andCammino', '9', 21, 22),
    ],
  },
]

export const EQUILIBRIO = [
  {
    domande: [
      domanda('eqDaSeduto', '10', 23, 24),
      domanda('eqAlzarsiSedia', '11', 25, 26, 27),
      domanda('eqTentativo', '12', 28, 29, 30),
      domanda('eqStazEretta5Sec', '13', 31, 32, 33),
      domanda('eqStazErettaProl', '14', 34, 35, 36),
      domanda('eqRomberg', '15', 37, 38),
      domanda('eqRombergSens', '16', 39, 40, 41),
      domanda('eqGirarsi', '17', 42, 43),
      domanda('eqGirarsiStab', '18', 44, 45),
      domanda('eqSedersi', '19', 46, 47, 48),
    ],
  },
]

export const tinetti = {
  id: numero,
  ...campiRisposte(ANDATURA),
  ...campiRisposte(EQUILIBRIO),
  note: testo,
  scadenza: valore,
  /** The Morse registration that suggested this one. */
  progrMorse: numero,
}
export type Tinetti = RecordDi<typeof tinetti>
