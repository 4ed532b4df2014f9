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
      [6, 'Dipendente ai pasti'],
      [12, 'Parzialmente autonomo ai pasti'],
      [18, 'Autonomo ai pasti'],
    ],
    altro: (punteggio) => ({ note: punteggio < 7 ? 'Imboccato, posizione seduta' : null }),
    calcola: (punteggio) => ({ modelPunteggio: { punteggio } }),
  })
