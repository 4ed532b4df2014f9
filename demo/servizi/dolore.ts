import type { Argomento, PerSalvare } from '../motore'

const VAS = 36
/** The lowest and the highest level of each scale, by the code of its screen. */
const SCALE: Record<number, { min: number; max: number }> = {
  [VAS]: { min: 0, max: 10 },
  37: { min: 0, max: 10 },
  38: { min: 1, max: 5 },
}

const percentuale = (tipo: unknown, valore: unknown) => (Number(tipo) === VAS && Number(valore) * 10) || ''

export const perSalvare: PerSalvare = { 'VZ.schede.schede.nrsvrsvas.NrsVrsVas': { valore: '3' } }

export default (): Argomento => ({
  registrazioni: [
    {
      base: '/zel/qim/vz/ws/skval/dolore',
      campi: `
        valore valoreAnalogico note tipo percentuale progVisita mesiScadenza punteggioMassimo nonSomministrabile
        fattoreCorrezione`,
      tipoTestata: 'SkValDolore',
      sottoTipo: 'tipo',
      storia: {
        ogni: 4,
        quante: 20,
        campi: (caso, _quando, chi, tipo) => {
          const { min, max } = SCALE[Number(tipo)] ?? { min: 0, max: 0 }
          const valore = caso.intero(min, Math.round(max * (0.5 + (chi % 3) / 5)))
          const note = caso.forse(0.3) ? caso.uno(['Alla mobilizzazione', 'A riposo', 'Dopo la terapia antalgica']) : null
          return { valore, percentuale: percentuale(tipo, valore), note, scadenza: 301, nonSomministrabile: 'F' }
        },
      },
      seSalva: [
        ({ tipo, valore }) => {
          const scala = SCALE[Number(tipo)]
          return (
            !(scala && typeof valore === 'number' && valore >= scala.min && valore <= scala.max) &&
            'Il valore non appartiene alla scala'
          )
        },
        (r) => r.percentuale !== percentuale(r.tipo, r.valore) && 'La percentuale non corrisponde al valore',
      ],
    },
  ],
  schede: Object.entries(SCALE).map(([codice, { max }]) => ({
    codice: Number(codice),
    tipoTestata: 'SkValDolore',
    massimo: max,
    andamento: ({ valore }) => ({ punteggio: valore }),
    provvedimenti: true,
  })),
})
