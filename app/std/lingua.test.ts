import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const tabella: { key?: string }[] = JSON.parse(readFileSync('public/resources/lingue/it.json', 'utf8'))
const chiavi = tabella.flatMap(({ key }) => key ?? [])
const sorgenti = import.meta.glob<string>(['../**/*.{ts,vue}', '!../**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

const COMMENTO = /^ *\*.*/gm
/** A language key where the code shows it: in an attribute, in a field of an object, or as an argument of a message function. */
const MOSTRATA =
  /(?:\s(?!v-)[\w-]+="|\b\w+: '|\b(?:traduci|msgShow|chiedi|Messaggio)\((?:'\w+', )?')([A-Z\d]+(?:_[A-Z\d.]+)+)["']/g

test('every language key that the code shows is in the language table once', () => {
  const codice = Object.values(sorgenti).join('\n').replace(COMMENTO, '')
  const mostrate = [...codice.matchAll(MOSTRATA)].map(([, chiave]) => chiave!)
  expect(mostrate.length).toBeGreaterThan(100)
  // Some keys stand for a numbered series: KEY for KEY1, KEY2 and so on.
  expect(mostrate.filter((chiave) => !chiavi.includes(chiave) && !chiavi.includes(`${chiave}1`))).toEqual([])
  expect(chiavi.filter((chiave, i) => chiavi.indexOf(chiave) < i)).toEqual([])
})
