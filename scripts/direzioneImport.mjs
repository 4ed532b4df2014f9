import { relative, sep } from 'node:path'

/** The folders of `app`, from the screens down: each may import those after it, never one before it. */
const CARTELLE = ['view/pelmora', 'view/generali', 'view/zel-utils', 'view/store', 'std', 'device', 'data']
const MODULI = 'view/pelmora'

/** The folder of a path inside `app` and, for a record screen, its module. */
function luogo(percorso) {
  const cartella = CARTELLE.find((nome) => percorso.startsWith(`${nome}/`))
  return { cartella, modulo: cartella === MODULI ? percorso.split('/')[2] : undefined }
}

function errore(file, importato) {
  if (importato.split('/').includes('..')) return 'Write "@/…" instead of "../…", or in a test "@prove/…" or "@demo/…".'
  if (/^@(demo|prove)\//.test(importato) && !/\.test\.\w+$/.test(file))
    return 'Only tests may import from "@demo/…" and "@prove/…".'
  if (!importato.startsWith('@/')) return
  const da = luogo(file)
  const verso = luogo(importato.slice(2))
  if (da.modulo && verso.modulo && da.modulo !== verso.modulo) {
    return `Module "${da.modulo}" may not import from module "${verso.modulo}": move what both need to view/generali.`
  }
  if (da.cartella && verso.cartella && CARTELLE.indexOf(verso.cartella) < CARTELLE.indexOf(da.cartella)) {
    return `Imports only go from left to right (${CARTELLE.join(' → ')}): move what both need to ${da.cartella}.`
  }
}

/** ESLint rule: imports in `app` only go down the list above, never up, and outside of `app` only packages are imported. */
export const direzioneImport = {
  create(context) {
    const file = relative(`${context.cwd}/app`, context.filename).replaceAll(sep, '/')
    const verifica = (node) => {
      const message = typeof node.source?.value === 'string' && errore(file, node.source.value)
      if (message) context.report({ node: node.source, message })
    }
    return {
      ImportDeclaration: verifica,
      ImportExpression: verifica,
      ExportNamedDeclaration: verifica,
      ExportAllDeclaration: verifica,
      TSImportType: verifica,
    }
  },
}
