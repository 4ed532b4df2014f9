import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { icone } from './icone'

test('no two meanings share an icon', () => {
  const disegni = Object.values(icone)
  expect(Object.keys(icone).filter((_, i) => disegni.indexOf(disegni[i]!) < i)).toEqual([])
})

test('each icon is used: a line about icons, or a table of them, names it', () => {
  const righe = readdirSync('app', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!icone|\.test)\.(ts|vue)$/.test(file))
    .map((file) => readFileSync(`app/${file}`, 'utf8'))
    .flatMap((testo) => testo.split('\n').filter((riga) => testo.includes('NomeIcona') || /icon/i.test(riga)))
  const usate = new Set(righe.flatMap((riga) => riga.match(/(?<=["'`]|icone\.)\w+/g) ?? []))
  expect(Object.keys(icone).filter((nome) => !usate.has(nome))).toEqual([])
})
