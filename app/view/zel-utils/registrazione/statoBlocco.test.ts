import { expect, test } from 'vitest'
import { statoBlocco } from './statoBlocco'

const blocco = (valore: string) => ({ codice: 1, valore, extra: 'Periodo <chiuso>' })
const ORE = { codice: 7, valore: 'W', extra: 'Ancora 6 ore' }
const SOLA_LETTURA = '<b>VZ_PERMESSI_DI_SOLA_LETTURA</b>'
const IMPOSSIBILE = '<b>IMPOSSIBILE_MODIFICA_DATI</b>:<br>'

test.each([
  ['writable', [blocco('S')], 'S', 'orologio', ''],
  ['writable for some hours', [blocco('S'), ORE], 'S', 'orologio', '<b>Ancora 6 ore</b>'],
  ['closed', [blocco('L'), ORE], 'S', 'lucchetto', `${IMPOSSIBILE}Periodo &lt;chiuso&gt;<br><b>Ancora 6 ore</b>`],
  ['closed, with read-only permission', [blocco('L')], 'L', 'lucchetto', IMPOSSIBILE + SOLA_LETTURA],
  ['writable, with read-only permission', [blocco('S')], 'L', 'lucchetto', IMPOSSIBILE + SOLA_LETTURA],
  ['open in parts', [blocco('P')], 'S', 'lucchettoAperto', '<b>VZ_TESTATA_MULTICOMPILATORE</b>:<br>Periodo &lt;chiuso&gt;'],
  ['open in parts, with read-only permission', [blocco('P')], 'L', 'lucchetto', IMPOSSIBILE + SOLA_LETTURA],
  ['annulled', [blocco('A')], 'L', 'orologio', ''],
] as const)('icon and text for a registration that is %s', (_, tipoBlocco, permesso, icona, testo) => {
  expect(statoBlocco({ tipoBlocco }, permesso)).toEqual({ icona, testo })
})
