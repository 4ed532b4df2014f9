import { letterale } from '@/std/markup'
import { traduci } from '@/std/traduci'

/** One value of a visit, as colleagues read it; names and units are language keys. */
export interface RigaConsegna {
  nome: string
  /** Where the resident stood or lay. */
  posizione?: string
  valore: string
  unita?: string
  /** Out of range. */
  allarme?: boolean
}

const testo = (chiave: string) => letterale(traduci(chiave)).replace(/\n/g, '<br>')
const traParentesi = (chiave?: string) => (chiave ? `(${testo(chiave)})` : '')

const riga = ({ nome, posizione, valore, unita, allarme }: RigaConsegna) => `<tr>
<td>${[testo(nome), traParentesi(posizione)].join(' ').trim()}</td>
<td style="width:45%">${allarme ? `<span style="color:red"><b>${testo(valore)}</b></span>` : `<span>${testo(valore)}</span>`}</td>
<td style="width:20%">${traParentesi(unita)}</td>
</tr>`

/** A handover's text about a visit. All that people typed in it stands there as text, never as markup. */
export const tabellaConsegna = (righe: readonly RigaConsegna[], note?: string | null) => `<table class="tableBorder" style="width:90%">
<caption style="padding-bottom:8px"><b>${testo('SITUAZIONE_PARAMETRI')}</b></caption>
<tr><th align="left">Parametro</th><th align="left" style="width:20%">Valore</th><th align="left" style="width:20%">U.M</th></tr>
${righe.map(riga).join('\n')}
${note === undefined ? '' : `<tr><td colspan="3">${letterale(note).replace(/\n/g, '<br>')}</td></tr>`}
</table>`
