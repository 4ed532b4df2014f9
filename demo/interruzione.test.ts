import { expect, test, vi } from 'vitest'
import { accedi } from '@prove/accedi'
import { creaBackend } from './backend'
import { conInterruzioni, DOPO } from './interruzione'

const ADESSO = '2025-03-10T15:00:00'
const ESAME = '/zel/qim/vz/ws/anamnesi/esameobiettivo'

test('an interrupted save gets no response, and is finished seconds later', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const linea = conInterruzioni(creaBackend({ adesso: () => new Date(ADESSO) }))
  const { chiedi } = await accedi(linea)
  const richiesta = { tipoTestata: 'EsameObiettivo', idRicovero: 7002, idProfilo: 11, compilatore: 501, al: ADESSO }
  const ultima = async () => (await chiedi('/zel/qim/vz/ws/testate/get', richiesta)).data[0].id
  const prima = await ultima()
  const salva = () => chiedi(`${ESAME}/new`, {}, { id: -9999, idRicovero: 7002, data: ADESSO, statoNutizioneKg: 61 })
  linea.interrompi()
  await expect(salva()).rejects.toThrow(TypeError)
  expect(await ultima()).toBe(prima)
  await vi.advanceTimersByTimeAsync(DOPO)
  await vi.waitFor(async () => expect(await ultima()).toBeGreaterThan(prima))
  expect((await salva()).success).toBe(true)
})
