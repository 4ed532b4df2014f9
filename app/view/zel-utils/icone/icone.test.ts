import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { icone } from './icone'

test('no two meanings share an icon', () => {
  const disegni = Object.values(icone)
  expect(Object.keys(icone).filter((_, i) => disegni.indexOf(disegni[i]!) < i)).toEqual([])
})

test('each icon is named somewhere', () => {
  const sorgenti = readdirSync('app', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!icone|\.test)\.(ts|vue)$/.test(file))
    .map((file) => readFileSync(`app/${file}`, 'utf8'))
  const nominate = new Set(sorgenti.flatMap((testo) => testo.match(/(?<=["'`]|icone\.)\w+|\w+(?=: )/g) ?? []))
  expect(Object.keys(icone).filter((nome) => !nominate.has(nome))).toEqual([])
})
