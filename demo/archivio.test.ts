import { expect, test } from 'vitest'
import { accedi, comeCollega } from '@prove/accedi'
import { assembla } from './backend'
import accesso from './servizi/accesso'
import testate from './servizi/testate'
import type { CreaArgomento } from './motore'

const BASE = '/zel/qim/vz/ws/igiene'
const igiene: CreaArgomento = () => ({
  registrazioni: [
    {
      base: BASE,
      tipoTestata: 'VzIgieneTe',
      campi: 'esito note prodotto',
      storia: { ogni: 2, quante: 7, campi: (caso) => ({ esito: caso.uno([1, 2]), note: '' }) },
      seSalva: [
        (r) => r.esito === 9 && 'Esito non previsto',
        (r) => r.esito === 3 && !r.note && '?Manca la nota. Salvare lo stesso?',
        (r) => r.esito === 2 && '$Avvisare il coordinatore',
      ],
    },
    { base: `${BASE}/prodotti`, di: 'idTe', campi: 'nome scorte(sede quanti)', storia: { quante: 2, campi: () => ({}) } },
    { base: `${BASE}/scale`, tipoTestata: 'Scale', sottoTipo: 'codice', storia: { quante: 3, campi: () => ({}) } },
  ],
})

const ADESSO = '2025-03-10T15:00:00'
const [OSPITE, ALTRO] = [7002, 7003]

async function ward(utente?: string) {
  const backend = assembla([accesso, testate, igiene], () => new Date(ADESSO))
  const { chiedi } = await accedi(backend, utente)
  const header = (altro = {}, verbo = 'get') =>
    chiedi(`/zel/qim/vz/ws/testate/${verbo}`, {
      tipoTestata: 'VzIgieneTe',
      idRicovero: OSPITE,
      idProfilo: 11,
      compilatore: 501,
      al: ADESSO,
      ...altro,
    })
  const save = (campi: object, { verbo = 'new', ...query }: Record<string, string> = {}) =>
    chiedi(`${BASE}/${verbo}`, query, { id: -9999, idRicovero: OSPITE, data: '2025-03-10T14:30:00', note: '', ...campi })
  const read = async (id: number) => (await chiedi(`${BASE}/get`, { id })).data[0]
  return { backend, chiedi, header, save, read }
}

test('a new registration is the newest of its resident, and of nobody else', async () => {
  const { header, save, read } = await ward()
  const before = (await header()).data[0]
  const { id } = (await save({ esito: 1 })).data
  expect((await header()).data).toMatchObject([{ id, first: 'T', last: 'F', tipoBlocco: [{ valore: 'S' }] }])
  expect(await read(id)).toMatchObject({ esito: 1, compilatore: 501, compilatoreNominativo: 'Cantù Giada' })
  expect((await header({ id, data: ADESSO }, 'prev')).data[0].id).toBe(before.id)
  expect((await header({ idRicovero: ALTRO })).data[0].id).not.toBe(id)
})

test('the arrows of the header lead through all past registrations, and back', async () => {
  const { header } = await ward()
  const path = (await header()).data
  while (path.at(-1).last === 'F') path.push((await header({ id: path.at(-1).id, data: path.at(-1).data }, 'prev')).data[0])
  expect(path.map((r: { tipoBlocco: { valore: string }[] }) => r.tipoBlocco[0]!.valore).join('')).toBe('SSALPSM')
  expect((await header({ id: path[6].id, data: path[6].data }, 'next')).data[0]).toEqual(path[5])
  expect((await header({ id: path[6].id, data: path[6].data }, 'prev')).data).toEqual([])
  expect((await header({ al: path[3].data })).data[0].id).toBe(path[3].id)
  expect((await header({ avanzate: 'T', me: 'T', al: path[1].data })).data[0].id).toBe(path[2].id)
})

test('an update replaces all fields of the client, and none of the server', async () => {
  const { save, read } = await ward()
  const { id } = (await save({ esito: 1, prodotto: 'crema' })).data
  await save({ id, esito: 2, compilatore: 999 }, { verbo: 'update' })
  const changed = await read(id)
  expect(changed).toMatchObject({ esito: 2, compilatore: 501 })
  expect(changed).not.toHaveProperty('prodotto')
  expect(await save({ id, idRicovero: ALTRO }, { verbo: 'update' })).toMatchObject({ success: false })
})

test('operators share the records: one can change what another has written, who stays the author', async () => {
  const { backend, save, read } = await ward()
  const { id } = (await save({ esito: 1 })).data
  const laCollega = comeCollega({ backend })
  const [letta] = (await laCollega('igiene/get', { id })).data
  expect((await laCollega('igiene/update', {}, { ...letta, note: 'Con due operatori' })).success).toBe(true)
  expect(await read(id)).toMatchObject({ esito: 1, note: 'Con due operatori', compilatore: 501 })
})

test('only its author can annul a registration, which then stays in the record unchanged', async () => {
  const { chiedi, header, save } = await ward()
  const mine = (await header()).data[0]
  const colleague = (await header({ id: mine.id, data: mine.data }, 'prev')).data[0]
  expect((await chiedi(`${BASE}/delete`, { id: colleague.id })).success).toBe(false)
  const { id } = (await save({ esito: 1 })).data
  expect((await chiedi(`${BASE}/delete`, { id })).success).toBe(true)
  expect((await header()).data[0]).toMatchObject({ id, tipoBlocco: [{ valore: 'A' }], deletedData: ADESSO })
  expect((await save({ id, esito: 2 }, { verbo: 'update' })).success).toBe(false)
  expect((await chiedi(`${BASE}/delete`, { id })).success).toBe(false)
})

test('a save can get a question, which the client may override, a refusal, or a warning', async () => {
  const { save } = await ward()
  expect(await save({ esito: 3 })).toMatchObject({ success: false, message: '?Manca la nota. Salvare lo stesso?' })
  expect((await save({ esito: 3 }, { forceStore: 'true' })).success).toBe(true)
  expect((await save({ esito: 3 }, { forzaRegistrazione: 'T' })).success).toBe(true)
  expect(await save({ esito: 9 }, { forceStore: 'true' })).toMatchObject({ success: false, message: 'Esito non previsto' })
  expect(await save({ esito: 2 })).toMatchObject({ success: true, message: '$Avvisare il coordinatore' })
})

test.each([
  ['a missing field', { data: undefined }, 400],
  ['a date with a zone', { data: '2025-03-10T14:30:00.000Z' }, 400],
  ['a future date', { data: '2025-03-11T14:30:00' }, 200],
  ['an unknown stay', { idRicovero: 1 }, 200],
  ['a closed health record', { idRicovero: 7005 }, 200],
])('%s is refused', async (_, campi, status) => {
  const { save } = await ward()
  expect(await save(campi)).toMatchObject({ status, success: false })
})

test.each([
  ['esitto', () => ({ esito: 1, esitto: 2 })],
  ['scorte.quante', () => ({ nome: 'crema', scorte: [{ sede: 'Armadio', quanti: 2 }, { quante: 3 }] })],
])('a field that the service does not have is refused: %s', async (campo, scritti) => {
  const { save, chiedi } = await ward()
  const corpo = scritti()
  const esito = await ('nome' in corpo ? chiedi(`${BASE}/prodotti/new`, {}, { idTe: 5, ...corpo }) : save(corpo))
  expect(esito).toMatchObject({ success: false, message: `Campo sconosciuto: ${campo}` })
})

test('an operator with read-only permission cannot save', async () => {
  const { save } = await ward('lettura')
  expect(await save({ esito: 1 })).toMatchObject({ success: false, message: "L'utente ha permessi di sola lettura" })
})

test('rows that belong to another registration are read as its list', async () => {
  const { chiedi } = await ward()
  const { id } = (await chiedi(`${BASE}/prodotti/new`, {}, { idTe: 5, nome: 'crema' })).data
  expect((await chiedi(`${BASE}/prodotti/list`, { idTe: 5 })).data).toMatchObject([{ id, nome: 'crema' }, {}, {}])
  expect((await chiedi(`${BASE}/prodotti/list`, { idTe: 6 })).data).toHaveLength(2)
})

test('each sub-type has its own past', async () => {
  const { header, chiedi } = await ward()
  const newest = async (sottoTipoTestata: number) => (await header({ tipoTestata: 'Scale', sottoTipoTestata })).data[0]
  const [vas, nrs] = [await newest(36), await newest(37)]
  expect((await chiedi(`${BASE}/scale/get`, { id: nrs.id })).data[0].codice).toBe('37')
  const older = (await header({ tipoTestata: 'Scale', id: vas.id, data: vas.data }, 'prev')).data[0]
  expect((await chiedi(`${BASE}/scale/get`, { id: older.id })).data[0].codice).toBe('36')
})
