import { daA, scala } from '../dati/scala'

const VOCI = ['iniziare', 'attenzione', 'localizzare', 'usoPosate', 'masticazioneDeglutizione', 'terminare']

export default () =>
  scala({
    codice: 55,
    tipoTestata: 'Ebs',
    nome: 'ebs',
    campi: 'note modelPunteggio(punteggio)',
    voci: Object.fromEntries(VOCI.map((voce) => [voce, daA(3, 0)])),
    fasce: [
      { fino: 6, descrizione: 'Dipendente ai pasti' },
      { fino: 12, descrizione: 'Parzialmente autonomo ai pasti' },
      { fino: 18, descrizione: 'Autonomo ai pasti' },
    ],
    altro: (punteggio) => ({ note: punteggio < 7 ? 'Imboccato, posizione seduta' : null }),
    calcola: (punteggio) => ({ modelPunteggio: { punteggio } }),
  })
