import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { icone } from './icone'

test('every meaning has its own icon', () => {
  const disegni = Object.values(icone)
  expect(Object.keys(icone).filter((_, i) => disegni.indexOf(disegni[i]!) < i)).toEqual([])
})

test('every icon is used', () => {
  const righe = readdirSync('app', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!icone|\.test)\.(ts|vue)$/.test(file))
    .map((file) => readFileSync(`app/${file}`, 'utf8'))
    .flatMap((testo) => testo.split('\n').filter((riga) => testo.includes('NomeIcona') || /icon/i.test(riga)))
  const usate = new Set(righe.flatMap((riga) => riga.match(/(?<=["'`]|icone\.)\w+/g) ?? []))
  expect(Object.keys(icone).filter((nome) => !usate.has(nome))).toEqual([])
})
