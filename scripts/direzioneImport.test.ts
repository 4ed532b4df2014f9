import { Linter } from 'eslint'
import { expect, test } from 'vitest'
import { direzioneImport } from './direzioneImport.mjs'

const errori = (file: string, importato: string) =>
  new Linter({ cwd: '/casa' })
    .verify(
      `import '${importato}'`,
      { plugins: { p: { rules: { d: direzioneImport } } }, rules: { 'p/d': 'error' } },
      `/casa/app/${file}`,
    )
    .map(({ message }) => message)

test.each([
  ['std/date.js', '@/data/date'],
  ['view/pelmora/eventi/Cadute.js', '@/view/pelmora/eventi/Lesioni'],
  ['view/pelmora/eventi/Cadute.js', '@/view/zel-utils/campi/Data'],
  ['view/pelmora/eventi/Cadute.js', './CaduteController'],
  ['view/pelmora/eventi/Cadute.js', 'vue'],
  ['view/pelmora/eventi/Cadute.test.js', '@prove/schermo'],
  ['Application.js', '@/view/generali/mainApp/MainApp'],
])('%s may import %s', (file, importato) => expect(errori(file, importato)).toEqual([]))

test.each([
  ['data/http.js', '@/std/messaggi'],
  ['view/generali/Home.js', '@/view/pelmora/eventi/Cadute'],
  ['view/pelmora/eventi/Cadute.js', '@/view/pelmora/terapie/TerapieMain'],
  ['view/pelmora/eventi/cadute/Cadute.js', '../Lesioni'],
  ['std/date.js', '@demo/backend'],
  ['std/date.js', '@prove/schermo'],
])('%s may not import %s', (file, importato) => expect(errori(file, importato)).toHaveLength(1))
