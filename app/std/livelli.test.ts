import { beforeEach, expect, test } from 'vitest'
import { apri, chiudi, livelli } from './livelli'

beforeEach(() => {
  livelli.pagine = {}
  livelli.attivo = 'Level0'
  apri('Home', {}, 'Level0')
  apri('Menu', {}, 'LevelMenuFascicolo')
})

const aperte = () => livelli.ordine.flatMap((livello) => livelli.pagine[livello]?.classe ?? [])

test('each page opens above the others, and closing it returns to the page below', () => {
  const pagine = ['Uno', 'Due', 'Tre', 'Quattro', 'Cinque', 'Sei']
  for (const classe of pagine) apri(classe)
  expect(aperte()).toEqual(['Menu', 'Home', ...pagine])
  expect([livelli.attivo, livelli.ordine.at(-1)]).toEqual(['Level6', 'Level7'])
  for (const classe of pagine.toReversed()) {
    expect(livelli.pagine[livelli.attivo]?.classe).toBe(classe)
    chiudi()
  }
  expect(livelli.attivo).toBe('LevelMenuFascicolo')
})

test('a page that closes below another one changes nothing on screen, and is skipped on the way back', () => {
  for (const classe of ['Uno', 'Due', 'Tre']) apri(classe)
  chiudi('Level2')
  expect([livelli.attivo, aperte()]).toEqual(['Level3', ['Menu', 'Home', 'Uno', 'Tre']])
  apri('Quattro')
  chiudi()
  chiudi()
  expect(livelli.attivo).toBe('Level1')
})
