import { testoData } from '@/data/date'
import { Caso } from '../caso'
import { get, Rifiuto, type Argomento } from '../motore'
import type { Struttura } from '../struttura'

const GIORNO = 86_400_000
const SENZA_TERAPIE = 7003

const FARMACI = [
  ['Pantoprazolo 20 mg cpr', 'Orale', '1', 'cpr', '08:00', 'Gastroprotezione'],
  ['Ramipril 5 mg cpr', 'Orale', '1', 'cpr', '08:00', 'Ipertensione arteriosa'],
  ['Furosemide 25 mg cpr', 'Orale', '1', 'cpr', '08:00 - 14:00', 'Scompenso cardiaco'],
  ['Paracetamolo 1000 mg cpr', 'Orale', '1', 'cpr', '08:00 - 16:00 - 22:00', 'Dolore articolare'],
  ['Enoxaparina 4000 UI', 'Sottocutanea', '1', 'fl', '20:00', 'Profilassi della trombosi'],
  ['Quetiapina 25 mg cpr', 'Orale', '0,5', 'cpr', '21:00', 'Agitazione serale'],
  ['Lattulosio sciroppo', 'Orale', '15', 'ml', '08:00', 'Stipsi'],
] as const

/** The therapies prescribed to the residents: running, ended, annulled, taken in charge. */
export default ({ inizio, ospite }: Struttura): Argomento => {
  function prescrizioni(idRicovero: number) {
    ospite(idRicovero)
    if (idRicovero === SENZA_TERAPIE) return []
    const caso = new Caso(`prescrizioni ${idRicovero}`)
    return FARMACI.map(([desFarmaco, desViaDiSomm, dosi, desUniMis, orari, motivo], i) => {
      const dal = new Date(inizio.getTime() - caso.intero(10, 200) * GIORNO)
      const annullata = i === 5
      const vista = i % 3 === 0
      return {
        id: idRicovero * 100 + i,
        desFarmaco,
        desViaDiSomm,
        dosi,
        desUniMis,
        ggFrequenza: i === 6 ? 'A giorni alterni' : 'Tutti i giorni',
        orari,
        dataInizio: testoData(dal),
        dataFine: i === 4 ? testoData(new Date(inizio.getTime() + 10 * GIORNO)) : null,
        statoRecord: annullata ? 'A' : null,
        compilatoreAnnulla: annullata ? 'Dalmaso Ettore' : null,
        figProfAnnulla: annullata ? 'Medico' : null,
        dataAnnulla: annullata ? testoData(dal).slice(0, 10).split('-').reverse().join('/') : null,
        presaInCarico: vista ? 'T' : null,
        dataOraVisto: vista ? '08:15 del giorno stesso' : null,
        nomePresaInCarico: vista ? 'Cantù Giada' : null,
        figProfPresaInCarico: vista ? 'Infermiere' : null,
        motivo,
      }
    })
  }

  return {
    servizi: {
      '/zel/qim/vz/ws/terapie/impostazioni/get': get('#idProfilo', () => ({ versione: 2 })),
      '/zel/qim/vz/ws/terapie/presc/src': get('versione #idRicovero ordineCondSomm storico attiveSospese me?', ({ idRicovero }) =>
        prescrizioni(idRicovero).map(({ motivo: _, ...riga }) => riga),
      ),
      '/zel/qim/vz/ws/terapie/presc/getById': get('#id', ({ id }) => {
        const terapia = prescrizioni(Math.floor(id / 100)).find((p) => p.id === id)
        if (!terapia) throw new Rifiuto(`Terapia inesistente: ${id}`)
        return {
          compilatoreNominativo: 'Dalmaso Ettore',
          compilatoreFigProf: 'Medico',
          dataCompilazione: terapia.dataInizio,
          motivoPrescrizioneDesc: terapia.motivo,
          note: id % 2 ? 'Dopo i pasti.\nSospendere se compare diarrea.' : null,
        }
      }),
    },
  }
}
