import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

function pacchetti(elenco) {
  try {
    return JSON.parse(readFileSync(elenco, 'utf8')).packages
  } catch {
    return {}
  }
}

/** Installs the packages when one that the lockfile names is missing or has another version. */
export function installa() {
  const presenti = pacchetti('node_modules/.package-lock.json')
  const manca = Object.entries(pacchetti('package-lock.json')).some(
    ([percorso, { version, optional }]) => percorso && !optional && presenti[percorso]?.version !== version,
  )
  if (manca) execSync('npm ci --loglevel=error', { stdio: 'inherit' })
}
