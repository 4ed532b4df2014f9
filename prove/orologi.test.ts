import { expect, test, vi } from 'vitest'
import { FormattaData } from '@/std/date'
import { regolaOrologio } from '@/std/oggi'
import { AlimentazioneController } from '@/view/pelmora/alimentazione/AlimentazioneController'
import { BilancioIdricoController } from '@/view/pelmora/alimentazione/BilancioIdricoController'
import { NuovaVoceController } from '@/view/zel-utils/registrazione/NuovaVoceController'
import { OROLOGI, regola } from './orologi'
import { apriPagina, BRUNO, tutteLePagine } from './pagine'
import { apriSchermo, apriVideata, conferma } from './schermo'

const pronta = ({ stato }: { stato: string }) => expect(stato).toBe('pronta')
const riuscita = () => ({ success: true, data: [{ id: 1 }] })

test.each(OROLOGI)('a registration keeps the time at which it was started while %s', async (_, orologio) => {
  const { ore, risposte, passa } = regola(orologio)
  const { schermo, chieste } = await apriSchermo('S', risposte, {}, ore)
  await schermo.nuovo()
  await vi.waitFor(() => expect(schermo.dataOra).toBeTruthy())
  schermo.record.note = 'Tranquilla'
  passa()
  await conferma(schermo)
  expect(chieste('parametri/visite/new')[0]!.corpo).toMatchObject({ data: orologio.inizio })
})

test.each(OROLOGI)('a glass of water keeps its time, whether it was drunk before or after %s', async (_, orologio) => {
  const { ore, risposte, passa } = regola(orologio)
  const servizio = 'parametri/bilancioidrico/new'
  const { schermo, chieste } = await apriVideata(BilancioIdricoController, 'S', { ...risposte, [servizio]: riuscita }, {}, ore)
  await vi.waitFor(() => pronta(schermo.elenco))
  const voci = [1, 2].map(() => new NuovaVoceController(schermo.nuovaVoce))
  for (const voce of voci) await voce.init()
  const dopo = passa()
  voci[1]!.record.ora = FormattaData(dopo, 'H:i')
  for (const voce of voci) {
    voce.record.introdotto = 200
    expect(await voce.salva()).toBeTruthy()
  }
  expect(chieste(servizio).map(({ corpo }) => (corpo as { dataOraMinuti: string }).dataOraMinuti)).toEqual([
    orologio.inizio,
    dopo,
  ])
})

test.each(OROLOGI)('a breakfast that is confirmed after %s is that of the day on which it was opened', async (_, orologio) => {
  const { ore, risposte, passa } = regola(orologio)
  const servizio = 'parametri/alimentazione/save'
  const { schermo, chieste } = await apriVideata(AlimentazioneController, 'S', { ...risposte, [servizio]: riuscita }, {}, ore)
  await vi.waitFor(() => pronta(schermo.settimane))
  const colazione = schermo.settimana!.pasti.filter(({ data }) => data === `${orologio.inizio.slice(0, 10)}T08:00:00`)!
  const dopo = passa()
  await schermo.conferma(colazione)
  const [{ data }] = chieste(servizio)[0]!.corpo as unknown as [{ data: string }]
  expect(data).toBe(dopo.slice(0, 10) === colazione[0]!.data.slice(0, 10) ? dopo : '2026-03-10T23:59:00')
})

const pagine = await tutteLePagine()
test.each([
  ['a handover', 'VZ.consegne.Consegne', ['SelTutto']],
  ['a notice to the wards', 'VZ.menuAzioni.consegne.ConsegneLibereReparto', ['SelTutto', 'tuttiReparti']],
])('%s sent after midnight has the date and time at which it was started', async (_, videata, scelte) => {
  const utente = await apriPagina(
    pagine.find((pagina) => pagina.videata === videata)!,
    BRUNO,
  )
  vi.setSystemTime('2026-03-11T00:05:00')
  regolaOrologio(new Date())
  await utente.rete.quiete()
  for (const campo of utente.vede().campi) {
    if (scelte.includes(campo.nome)) utente.scrive(campo, 'Seleziona')
    if (campo.nome === 'note') utente.scrive(campo, 'Chiavi in guardiola')
  }
  await utente.tocca('BtnConferma')
  const inviate = utente.rete.chieste.filter(({ servizio }) => servizio === 'consegne/new')
  await utente.esce()
  expect(inviate).toMatchObject([{ corpo: { consegna: { data: '2026-03-10T10:00:00+01:00' } } }])
})
