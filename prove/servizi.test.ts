import { expect, test } from 'vitest'
import { SENZA_CORPO } from '@/data/http'
import type { CreaArgomento } from '@demo/motore'
import { Struttura } from '@demo/struttura'

const ARGOMENTI = import.meta.glob<CreaArgomento>('../demo/servizi/*.ts', { eager: true, import: 'default' })

test('what changes something though it is asked by GET is named in data/http.ts: what is read after it waits for it', () => {
  const struttura = new Struttura(() => new Date())
  const servizi = Object.values(ARGOMENTI).flatMap((crea) => Object.entries(struttura.accogli(crea(struttura))))
  const cambiano = servizi.filter(([, { metodo, scrive }]) => metodo === 'GET' && scrive).map(([indirizzo]) => indirizzo)
  expect(cambiano.length).toBeGreaterThan(0)
  expect(cambiano.filter((indirizzo) => !SENZA_CORPO.test(indirizzo))).toEqual([])
})
