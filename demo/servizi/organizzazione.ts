import { ENTI, ORGANIZZAZIONI, SERVIZI } from '../dati/enti'
import { REPARTI, testoReparti } from '../dati/luoghi'
import { busta, get, Rifiuto, voce, type Argomento } from '../motore'
import type { Sessione } from '../sessioni'

const organizzazione = ({ codEnte }: Sessione) => {
  const scelta = ORGANIZZAZIONI.find((o) => o.codice === codEnte)
  if (!scelta) throw new Rifiuto('Nessuna organizzazione selezionata')
  return scelta
}

const repartiDi = (sedi: number[]) => REPARTI.filter((r) => sedi.includes(r.sede)).map((r) => r.codice)

const selezionaEnte = get('#idEnte', ({ idEnte }, { sessione }) => {
  if (!sessione.operatore.enti.includes(idEnte)) throw new Rifiuto('Organizzazione non abilitata per questo utente')
  sessione.codEnte = idEnte
  sessione.reparti = repartiDi(organizzazione(sessione).sedi)
})

const leggiFiltri = get('#codEnte #idOrganizzazione', (_, { sessione }) => {
  const { filtri = false, sedi } = organizzazione(sessione)
  return { filtroServizi: filtri, filtroReparti: voce('', filtri, filtri ? testoReparti(sedi) : '') }
})

/** The choices between the sign-in and the home: institution, organisation, record type, doctor, wards, services. */
export default (): Argomento => ({
  servizi: {
    '/zel/gen/auth/entinew/getbyprof': get('codProfilo #codEnte?', ({ codEnte }, { sessione }) => {
      const sue = ORGANIZZAZIONI.filter((o) => sessione.operatore.enti.includes(o.codice))
      if (!codEnte) return ENTI.filter((e) => sue.some((o) => o.codEnte === e.codice)).map((e) => voce(e.codice, e.nome))
      return sue
        .filter((o) => o.codEnte === codEnte)
        .map((o) => ({ ...voce(o.codice, o.nome, o.idProfiloPwdDe), idOrganizzazione: o.idOrganizzazione }))
    }),
    // The second name of a service is the one that a client without a token uses.
    '/zel/gen/auth/user/selectEntePwd': selezionaEnte,
    '/zel/gen/auth/user/selectente': selezionaEnte,
    '/zel/gen/auth/user/selectOrganization': get('#idOrganizzazione', ({ idOrganizzazione }, { sessione }) => {
      if (organizzazione(sessione).idOrganizzazione !== idOrganizzazione) throw new Rifiuto('Organizzazione non trovata')
      return idOrganizzazione
    }),
    '/zel/gen/auth/user/getFilters': leggiFiltri,
    '/zel/gen/auth/user/selectFiltersUser': leggiFiltri,
    '/zel/gen/ws/pwd/profilipwddeqim/list': get('#idProfiloPwdDe', ({ idProfiloPwdDe }) => {
      return ORGANIZZAZIONI.find((o) => o.idProfiloPwdDe === idProfiloPwdDe)?.tipologie ?? []
    }),
    '/zel/gen/auth/user/existFiltroMedici': get('', (_, { sessione }) => {
      return sessione.operatore.tipo === 'M' && organizzazione(sessione).filtroMedici
    }),
    '/zel/gen/auth/perGenerali/abilitaServizi/get': get('', (_, { sessione }) => organizzazione(sessione).filtri ?? false),
    '/zel/gen/auth/perGenerali/serviziDisponibili/list': get('#idOrganizzazione', () =>
      SERVIZI.map((nome, i) => voce(i + 1, nome)),
    ),
    '/zel/qim/vz/ws/genOsp/serviziConFiltro/cbox': get('#idOrganizzazione', () =>
      busta({ children: SERVIZI.map((nome, i) => ({ id: 101 + i, ...voce(i + 1, nome) })) }),
    ),
    '/zel/gen/auth/user/selectRepartoQim': get('sedeRep?', ({ sedeRep = '' }, { sessione }) => {
      const reparti = [...sedeRep.matchAll(/,(\d+)/g)].map(([, codice]) => Number(codice))
      sessione.reparti = reparti.length ? reparti : repartiDi(organizzazione(sessione).sedi)
      return sedeRep
    }),
  },
})
