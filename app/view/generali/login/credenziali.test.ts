import { expect, test } from 'vitest'
import { inBase64 } from './credenziali'

test.each([
  ['single bytes', 'però', [112, 101, 114, 242]],
  ['UTF-8 for other characters', 'è€', [195, 168, 226, 130, 172]],
])('a password is sent as %s', (_, testo, byte) => {
  expect(Array.from(atob(inBase64(testo)), (carattere) => carattere.charCodeAt(0))).toEqual(byte)
})
