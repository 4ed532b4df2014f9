import { leggi, ZelRootServer, type Parametri } from '@/data/http'
import { ZEL } from '@/data/ZEL'
import type { ConBlocco } from '@/std/blocchi'
import { FormattaData } from '@/std/date'
import { traduci } from '@/std/traduci'
import { FonteElenco } from '@/view/zel-utils/elenco/FonteElenco'
import { ControllerElenco } from '@/view/zel-utils/registrazione/ControllerElenco'
import type { Filtro } from '@/view/zel-utils/registrazione/Testata'

/** What a resident can do, by a code of the International Classification of Functioning and its qualifier. */
export interface VoceIcf extends ConBlocco {
  id: number
  /** Code and qualifier, such as "d450.2". */
  icf: string | null
  descrizione: string | null
  descrizioneQualificatori: string | null
  data: string
  compilatoreNominativo: string
  note: string | null
  istruzioniOperative: unknown
}

const SENZA_CODICE = '* - codice non esistente'
/** Ends the heading of what there are instructions for. */
export const CON_ISTRUZIONI = '_info'

export const qualificatore = ({ icf }: Pick<VoceIcf, 'icf'>) => icf?.split('.')[1] ?? ''

/** The heading that it stands under. */
export function gruppoIcf({
  icf,
  descrizione,
  istruzioniOperative,
}: Pick<VoceIcf, 'icf' | 'descrizione' | 'istruzioniOperative'>) {
  if (icf === null || (!icf && descrizione === null)) return SENZA_CODICE
  const [codice] = icf.split('.')
  return `${descrizione === null ? codice : `${codice} - ${descrizione}`}${istruzioniOperative ? CON_ISTRUZIONI : ''}`
}

const perGruppo = (a: VoceIcf, b: VoceIcf) => gruppoIcf(a).localeCompare(gruppoIcf(b), 'it')

export class IcfController extends ControllerElenco<VoceIcf> {
  testata = { filtro: null as Filtro | null }
  filtriBase = [] as const
  elenco = new FonteElenco<VoceIcf>(
    async (parametri) =>
      ((await leggi<VoceIcf[] | null>(`${ZelRootServer}/zel/qim/vz/ws/icf/utenti/list`, parametri)) ?? []).sort(perGruppo),
    () => this.parametri,
  )
  /** What the list shows, as it was asked for. */
  contesto = ''

  private get giorno() {
    return (this.testata.filtro?.situazioneAl ?? null) as Date | null
  }
  private get parametri(): Parametri {
    const { filtro } = this.testata
    const idRicovero = this.ospite?.idRicovero
    if (!filtro) return { idRicovero, idProfilo: ZEL.parametriGenerali.idProfiloQim, attuali: 'T' }
    const { giorno } = this
    return {
      idRicovero,
      attuali: filtro.storico === 'T' ? 'F' : 'T',
      // All of that day belongs to it.
      ...(giorno && { dataAl: new Date(giorno.getFullYear(), giorno.getMonth(), giorno.getDate() + 1), maxResults: 0 }),
    }
  }
  private descriviContesto() {
    const { filtro } = this.testata
    const parti = [
      filtro?.storico === 'T' && traduci('STORICO'),
      filtro?.abilita === 'T' && traduci('ABILITA'),
      this.giorno && traduci('SITUAZIONE_AL') + FormattaData(this.giorno),
    ].filter(Boolean)
    return traduci('STAI_VISUALIZZANDO') + (parti.join(', ') || traduci('SITUAZIONE_ATTUALE'))
  }

  override cambioOspite() {
    this.testata.filtro = null
    super.cambioOspite()
  }
  override aggiornaStore() {
    this.contesto = this.descriviContesto()
    return super.aggiornaStore()
  }
}
