import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { letterale, Markup } from './markup'

const mostrato = (testo: string) =>
  mount(() => h('p', h(Markup, { testo })))
    .html({ raw: true })
    .replace(/^<p>|<!---->|<\/p>$/g, '')

test.each([
  ['plain text', 'Saturazione e polso', 'Saturazione e polso'],
  ['bold, italics, breaks', '<b>Non</b> <i>oggi</i><br/>domani', '<b>Non</b> <i>oggi</i><br>domani'],
  ['blocks', 'Sarta<div>in pensione</div><div>dal 1990</div>', 'Sarta<div>in pensione</div><div>dal 1990</div>'],
  ['lists', '<ul><li>uno</li><li>due</li></ul>', '<ul><li>uno</li><li>due</li></ul>'],
  [
    'tables',
    '<table class="x"><caption>Visita</caption><tr><td colspan="3" style="top:0">120</td></tr></table>',
    '<table><caption>Visita</caption><tbody><tr><td colspan="3">120</td></tr></tbody></table>',
  ],
  ['entities', 'perch&eacute; &lt;b&gt;', 'perché &lt;b&gt;'],
  ['a comparison', 'PA <=70 e FC <50 o >120', 'PA &lt;=70 e FC &lt;50 o &gt;120'],
  ['an outer blank', ' dovrebbe essere <b>1</b> ', ' dovrebbe essere <b>1</b> '],
  ['attributes', '<b onclick="x()" style="top:0">a</b>', '<b>a</b>'],
  ['other elements', '<a href="javascript:x()">a</a><img src=x onerror=x()><font>b</font>', 'ab'],
  ['programs', 'a<script>x()</script><style>*{}</style><textarea>b</textarea>', 'a'],
])('%s', (_, testo, atteso) => {
  expect(mostrato(testo)).toBe(atteso)
})

test('what a person typed shows as typed', () => {
  expect(mostrato(`<b>${letterale('<img src=x> & <b>PA</b>')}</b>`)).toBe('<b>&lt;img src=x&gt; &amp; &lt;b&gt;PA&lt;/b&gt;</b>')
})
