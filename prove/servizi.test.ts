import { expect, test } from 'vitest'
import { SENZA_CORPO } from '@/data/http'
import type { CreaArgomento } from '@demo/motore'
import { Struttura } from '@demo/struttura'

const ARGOMENTI = import.meta.glob<CreaArgomento>('../demo/servizi/*.ts', { eager: true, import: 'default' })

test('services that change something by GET are listed in data/http.ts, so that later reads wait for them', () => {
  const struttura = new Struttura(() => new Date())
  const servizi = Object.values(ARGOMENTI).flatMap((crea) => Object.entries(struttura.accogli(crea(struttura))))
  const cambiano = servizi.filter(([, { metodo, scrive }]) => metodo === 'GET' && scrive).map(([indirizzo]) => indirizzo)
  expect(cambiano.length).toBeGreaterThan(0)
  expect(cambiano.filter((indirizzo) => !SENZA_CORPO.test(indirizzo))).toEqual([])
})
