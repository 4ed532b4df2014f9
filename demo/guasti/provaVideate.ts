import { afterAll, afterEach, beforeEach, describe, expect, onTestFailed, test, vi } from 'vitest'
import { pagineDeiMenu } from '../pagine'
import { GUASTI, NESSUNO } from './guasti'
import { provaLettura } from './lettura'
import { Scrittura } from './scrittura'

/** Faults that are known and being mended: a test that passes again asks for its line to go. */
const NOTI = new Set([
  'VZ.parametri.Parametri is read',
  'VZ.eventi.catetere.Catetere is read',
  'VZ.eventi.catetere.Catetere is written: nothing answers afterwards',
])

/** Several files share the screens out among them, so that they run side by side. */
const FILE = 4

/**
 * Every screen that the menus open, on its real page, while the server or the way to it fails. A new screen is in it as soon as
 * it exists. `npx vitest run guasti -t Tinetti` tries one.
 *
 * It is saved with its required fields and a note. Where that is not enough, the file of its services in the stand-in back end
 * says what to write or to choose:
 *
 *   export const perSalvare: PerSalvare = { 'VZ.parametri.Parametri': { frequenza: '72' } }
 */
export async function provaVideate(parte: number) {
  const pagine = (await pagineDeiMenu()).filter((_, i) => i % FILE === parte)
  nienteDiInascoltato()
  describe.each(pagine.map((pagina) => [pagina.zelConfig.percorsoVideata, pagina] as const))(
    '%s',
    { timeout: 30_000 },
    (classe, pagina) => {
      const fails = (nome: string) => ({ fails: NOTI.has(`${classe} ${nome}`) })
      test('is read', fails('is read'), () => provaLettura(pagina))

      const scrittura = new Scrittura(pagina)
      afterAll(() => scrittura.chiudi())
      for (const guasto of [NESSUNO, ...GUASTI]) {
        const nome = `is written: ${guasto.nome}`
        test(nome, fails(nome), async ({ skip }) => {
          onTestFailed(() => scrittura.chiudi())
          await scrittura.prova(guasto, skip)
        })
      }
    },
  )
}

/** No error ends in the console, or nowhere. */
function nienteDiInascoltato() {
  let errori: string[] = []
  const nota = (...parole: unknown[]) => void errori.push(parole.map(String).join(' '))
  const altri = process.listeners('unhandledRejection')
  process.removeAllListeners('unhandledRejection').on('unhandledRejection', nota)
  afterAll(() => {
    process.removeListener('unhandledRejection', nota)
    for (const altro of altri) process.on('unhandledRejection', altro)
  })
  beforeEach(() => {
    errori = []
    vi.spyOn(console, 'error').mockImplementation(nota)
    vi.spyOn(console, 'warn').mockImplementation(nota)
  })
  afterEach(() => expect(errori, 'errors that nobody dealt with').toEqual([]))
}
