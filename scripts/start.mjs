import { installa } from './installa.mjs'

const ACCOUNT = [
  ['infermiera', 'a nurse, may write everywhere'],
  ['collega', 'another one: in a second browser they share the record'],
  ['lettura', 'may only read'],
  ['scaduta', 'must change the password first'],
  ['fisioterapista', 'may not see adverse events, such as the one behind a warning of yesterday'],
  ['senzatoken', 'has a cookie in place of tokens: /zel/gen/auth/logout in another tab ends the session'],
]

installa()
const { costruisci } = await import('./costruisci.mjs')
await costruisci('build/start')
const { avviaServer } = await import('../build/start/server/server.js')
const { CONFEZIONI } = await import('../build/start/server/confezioni.js')
const { indirizzo } = await avviaServer({ cartella: 'build/start/client', porta: 8080 })

console.log(`\n  ${indirizzo}\n`)
for (const [utente, ruolo] of ACCOUNT) console.log(`  ${utente.padEnd(14)} / demo   ${ruolo}`)
console.log('\n  VECCHI INES, LEO, PIA and UGO come from an older system, and so do their records')
console.log('\n  Packs to scan in the therapy round: type the code quickly, and Enter')
for (const { codice, ospite, prova } of CONFEZIONI) console.log(`  ${codice.padEnd(10)} ${ospite.padEnd(15)} ${prova}`)
console.log(`\n  ${indirizzo}/interrompi  breaks the connection under the next save, which the server finishes all the same`)
console.log('\n  Ctrl+C ends it; the records live in memory and begin anew with each start.')
