import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { letterale, Markup, soloTesto } from './markup'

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
  ['programs', 'a<script>x("<b>")</script><style>*{}</style><!-- <b> -->', 'a'],
  ['a bracket that is not closed', '<b>Figli</b> <di primo letto: 2. Diabetica', '<b>Figli</b> &lt;di primo letto: 2. Diabetica'],
  ['words in brackets', 'Dice <a casa> e <i dolori> <data>', 'Dice &lt;a casa&gt; e &lt;i dolori&gt; &lt;data&gt;'],
  ['other tags', '<textarea>b</textarea><iframe src="x">', '&lt;textarea&gt;b&lt;/textarea&gt;&lt;iframe src="x"&gt;'],
  ['an ampersand', 'R&D &copy 2 &lt', 'R&amp;D &amp;copy 2 &amp;lt'],
])('%s', (_, testo, atteso) => {
  expect(mostrato(testo)).toBe(atteso)
})

test('what a person has typed is shown literally', () => {
  expect(mostrato(`<b>${letterale('<img src=x> & <b>PA</b>')}</b>`)).toBe('<b>&lt;img src=x&gt; &amp; &lt;b&gt;PA&lt;/b&gt;</b>')
})

test('a text without its markup keeps all words', () => {
  expect(soloTesto('Spesso<br>(<b>3</b> volte) <di notte &amp; di giorno')).toBe('Spesso (3 volte) <di notte & di giorno')
})
