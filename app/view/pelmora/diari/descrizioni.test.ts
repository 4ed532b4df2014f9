import { expect, test } from 'vitest'
import { accoda, adatte, giaPresente, type Descrizione } from './descrizioni'

const [INFERMIERISTICO, EDUCATIVO, COLLOQUIO, USCITA] = [601, 604, 4600250, 4600253]
const descrizioni = [
  ['per tutti', null, ''],
  ['infermieristico', INFERMIERISTICO, null],
  ['educativo', String(EDUCATIVO), null],
  ['educativo, colloquio', EDUCATIVO, COLLOQUIO],
  ['colloquio', null, String(COLLOQUIO)],
].map(([testo, codiceArea, codiceCampo], id) => ({ id, testo, codiceArea, codiceCampo }) as Descrizione)

test.each([
  ['without a typology', EDUCATIVO, null, ['per tutti', 'educativo']],
  ['with a typology', EDUCATIVO, COLLOQUIO, ['per tutti', 'educativo', 'educativo, colloquio', 'colloquio']],
  ['with another typology', EDUCATIVO, USCITA, ['per tutti', 'educativo']],
  ['of another type', INFERMIERISTICO, COLLOQUIO, ['per tutti', 'infermieristico', 'colloquio']],
])('the sentences for a diary %s', (_, area, campo, testi) => {
  expect(adatte(descrizioni, { area, campo }).map(({ testo }) => testo)).toEqual(testi)
})

test.each([
  ['an empty diary', null, 'Dorme.\n', undefined, 'Dorme.\n'],
  ['one without an end of line', 'Sta bene', 'Dorme.\n', undefined, 'Sta bene\nDorme.\n'],
  ['one that goes on below', 'Sta bene\n', 'Dorme.\n', undefined, 'Sta bene\nDorme.\n'],
  ['one that says a line of it already', 'Oggi DORME.', 'Mangia.\nDorme.\n', 'Dorme.', 'Oggi DORME.\nMangia.\nDorme.\n'],
])('sentences for %s', (_, diario, righe, doppia, insieme) => {
  expect([giaPresente(diario, righe), accoda(diario, righe)]).toEqual([doppia, insieme])
})
