import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const QUASAR = 'node_modules/quasar'
const IMPORT = /@import 'quasar\/dist\/quasar\.css' layer\((\w+)\);/

const leggi = (file) => readFileSync(file, 'utf8')
const parole = (testo) => testo.match(/[\w-]+/g) ?? []

/** The sources of the application, and those of the library's components that they name, with all that these import. */
function sorgenti() {
  const fileDi = JSON.parse(leggi(`${QUASAR}/dist/transforms/import-map.json`))
  const nomeDi = (tag) => tag.replace(/(?:^|-)(\w)/g, (_, lettera) => lettera.toUpperCase())
  const app = readdirSync('app', { recursive: true })
    .filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file))
    .map((file) => leggi(join('app', file)))
  const usati = app.flatMap((testo) => [
    ...[...testo.matchAll(/<(q-[\w-]+|Q[A-Z]\w+)/g)].map(([, tag]) => nomeDi(tag)),
    ...[...testo.matchAll(/import \{([^}]+)\} from 'quasar'/g)].flatMap(([, nomi]) => parole(nomi)),
  ])
  // The set grows while it is walked.
  const file = new Set(usati.flatMap((nome) => (fileDi[nome] ? join(QUASAR, fileDi[nome]) : [])))
  for (const uno of file) for (const [, altro] of leggi(uno).matchAll(/from '(\.[^']+)'/g)) file.add(join(dirname(uno), altro))
  return [...app, ...[...file].map(leggi)]
}

/** The rules of a style sheet that can apply to what this code draws. */
export function soloUsati(css, codice) {
  const note = new Set(codice.flatMap(parole))
  const blocco = (classe) => classe.replace(/(--|__).*/, '')
  const blocchi = new Set([...note].map(blocco))
  /** Named as it stands, a part or a state of a component that is there, or joined from two words such as `text-` and "primary". */
  const nota = (classe) =>
    note.has(classe) ||
    (classe.startsWith('q-') && blocchi.has(blocco(classe))) ||
    [...classe.matchAll(/-/g)].some(({ index }) => note.has(classe.slice(0, index + 1)) && note.has(classe.slice(index + 1)))
  const applicabile = (selettore) =>
    [...selettore.replace(/:not\([^)]*\)/g, '').matchAll(/\.([a-z][\w-]*)/gi)].every(([, classe]) => nota(classe))
  return css
    .replace(/\/\*[^]*?\*\//g, '')
    .replace(/([^{}]+)\{[^{}]*\}/g, (regola, selettori) => (selettori.split(',').some(applicabile) ? regola : ''))
}

/**
 * Ships of the widget library's style sheet only what the application uses: a tenth. A screen that uses a further component
 * gets its styles by itself, as they are chosen by what the code names.
 */
export const stiliQuasar = () => ({
  name: 'stili-quasar',
  enforce: 'pre',
  transform: (codice, id) =>
    id.endsWith('.css') && IMPORT.test(codice)
      ? codice.replace(IMPORT, (_, strato) => `@layer ${strato} {${soloUsati(leggi(`${QUASAR}/dist/quasar.css`), sorgenti())}}`)
      : undefined,
})
