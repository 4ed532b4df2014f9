import { test } from 'vitest'
import { ZEL, type Operatore, type Ospite } from '@/data/ZEL'
import type { RecordTestata } from '@/view/zel-utils/registrazione/Testata'
import { conBackend } from '@prove/conBackend'
import { provaRiconferma, RICONFERME } from '@prove/riconferma'
import { AllegatiController } from './AllegatiController'
import { AllegatiInsertController } from './AllegatiInsertController'

const ID = 880_001

test.each(RICONFERME)('a video whose link got no response exists once after the second try: %s', async (_, caso) => {
  const rete = await conBackend()
  ZEL.moduli.modulo49.operatore = { id: 501 } as Operatore
  const bag = {
    ...{ testata: { id: ID } as RecordTestata, anagraficaExtra: { idRicovero: 7002 } as Ospite },
    ...{ tipoAllegato: '4A', tipoVideo: '4B' },
  }
  const { allegati: presenti } = new AllegatiController(bag as never)
  await presenti.aggiornaStore()
  const c = new AllegatiInsertController({ ...bag, presenti } as never)
  c.init()
  c.cambiaTipo()
  Object.assign(c.record, { descrizione: 'Esercizi', percorso: 'https://youtu.be/abc' })
  const comuni = { idTestata: ID, tipo: '4B', compilatore: 501, idRicovero: 7002, nomeFile: 'https://video.example/embed/xyz' }
  await provaRiconferma({ rete }, caso, {
    crea: 'allegati/uploadVideo',
    altra: { ...comuni, descrizione: 'Cammino' },
    elenco: ['allegati/listByTipo', { idTestata: ID, tipo: '4B' }],
    conferma: () => c.allega(),
    correggi: () => Object.assign(c.record, { descrizione: 'Esercizi a letto' }),
    dice: ({ descrizione }) => descrizione,
    voci: ['Esercizi', 'Esercizi a letto', 'Cammino'],
  })
})
