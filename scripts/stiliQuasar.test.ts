import { expect, test } from 'vitest'
import { soloUsati } from './stiliQuasar.mjs'

const CSS = `/* Tabs {} */ .q-tabs{a:1}.q-tabs--dense .q-tab__label{a:2}.q-tree{a:3}.q-tree .q-tab{a:4}
@media print{.q-tree__node,.q-tab{a:5}}*,:before{a:6}.text-red{a:7}.text-blue{a:8}.row.no-wrap{a:9}.q-tab:not(.q-tree){a:10}
@keyframes q-giro{0%{a:11}to{a:12}}.q-tab-panel{a:13}`

const restano = (codice: string) => [...soloUsati(CSS, [codice]).matchAll(/a:(\d+)/g)].map(([, n]) => Number(n))

test.each<[codice: string, regole: number[]]>([
  ['', [6, 11, 12]],
  ["h('div', { class: 'q-tabs' }, 'q-tab')", [1, 2, 5, 6, 10, 11, 12]],
  ["h('div', { class: 'q-tree--' + quanto })", [3, 5, 6, 11, 12]],
  [`<p :class="'text-' + colore">red</p>`, [6, 7, 11, 12]],
  ['<p class="row no-wrap">', [6, 9, 11, 12]],
])('%s keeps the rules that it needs', (codice, regole) => expect(restano(codice)).toEqual(regole))
