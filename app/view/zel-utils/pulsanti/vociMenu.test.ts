import { expect, it } from 'vitest'
import { vociMenu, type VoceMenu } from './vociMenu'

const VOCI: VoceMenu[] = [
  { descrizione: 'Vietata', tipoPermesso: 'N' },
  { descrizione: 'Bilancio idrico', tipoPermesso: 'S' },
  { descrizione: 'Bilancio idrico' },
  { descrizione: 'Progetto', tipoPermesso: 'L', icona: 'icon-pai' },
  { descrizione: 'Terapie', form: 'VZ.terapie.view.TerapieMain', icona: 'icon-x' },
  { descrizione: 'Senza icona', form: 'VZ.altro.view.Altro' },
]

it('shows the permitted entries of a menu, with its fixed names and icons', () => {
  expect(vociMenu(VOCI, false).map(({ descrizione, icona }) => [descrizione, icona])).toEqual([
    ['Bilancio idrico', undefined],
    ['Progetti', 'icon-pai'],
    ['Terapie', 'icon-somm-terapie'],
    ['Senza icona', undefined],
  ])
  expect(vociMenu(VOCI, false)[1]!.voce).toBe(VOCI[3])
})

it('shows the permitted entries of a panel unchanged, except a corrected class name', () => {
  const bina = { descrizione: 'Bina', form: 'GeneraliVZ.schede.bina.view.Bina' }
  const tessere = vociMenu([...VOCI, bina], true)
  expect(tessere.map(({ descrizione }) => descrizione)).toEqual([...VOCI.slice(1).map((voce) => voce.descrizione), 'Bina'])
  expect(tessere.at(-1)!.voce.form).toBe('VZ.schede.schede.bina.view.Bina')
})
