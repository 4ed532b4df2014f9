import type { ParametriGenerali } from '@/data/ZEL'
import { ZELViewController } from '@/view/zel-utils/videata/ZELViewController'
import type { Scelte } from './organizzazione'

/** The session fields that the choice sets. */
export interface SceltaTipologia extends Pick<ParametriGenerali, 'filtroServiziQim'> {
  idProfiloQim: number
  idProfiloPwdDeQim: number | string
  filtroMedico: number | false
  filtroMedicoAttivo: boolean
  /** Site and wards to work in; left out when the server doesn't ask for them. */
  sedeRep?: string
}

interface Luogo {
  codice: string
  descrizione: string
}

/** Reads "site,ward;site's name,ward's name". */
function leggiRiga(riga: string) {
  const [codici = '', nomi = ''] = riga.split(';')
  const [sede = '', reparto = ''] = codici.split(',')
  const [nomeSede = '', nomeReparto = ''] = nomi.split(',')
  return { sede: { codice: sede, descrizione: nomeSede }, reparto: { codice: reparto, descrizione: nomeReparto } }
}

/** Chooses a place for the user when it is the only one. */
const unico = (luoghi: Luogo[]) => (luoghi.length === 1 ? luoghi[0]!.codice : '')

export class SelTipologiaController extends ZELViewController<Scelte> {
  tipologia = this.zelConfig.cbStore[0]!
  filtroMedicoAttivo = this.zelConfig.filtroMedici !== false
  readonly righe = this.zelConfig.elencoReparti?.split('\n').map(leggiRiga) ?? []
  /** Codes of the ticked services. */
  serviziScelti = this.zelConfig.servizi?.map(({ codice }) => codice) ?? []
  reparto = ''
  private sedeScelta = ''

  override init() {
    this.sede = unico(this.sedi)
  }

  get sedi(): Luogo[] {
    const sedi = this.righe.map(({ sede }) => sede)
    return sedi.filter(({ codice }, i) => sedi.findIndex((altra) => altra.codice === codice) === i)
  }

  get reparti(): Luogo[] {
    return this.righe.filter(({ sede }) => sede.codice === this.sede).map(({ reparto }) => reparto)
  }

  get sede() {
    return this.sedeScelta
  }
  set sede(codice: string) {
    this.sedeScelta = codice
    this.reparto = unico(this.reparti)
  }

  get tuttiServizi() {
    return this.serviziScelti.length === this.zelConfig.servizi?.length
  }
  set tuttiServizi(tutti: boolean) {
    this.serviziScelti = tutti ? this.zelConfig.servizi!.map(({ codice }) => codice) : []
  }

  get scelta(): SceltaTipologia {
    const { filtroMedici: filtroMedico, servizi } = this.zelConfig
    const { id: idProfiloPwdDeQim, idProfiloQim } = this.tipologia
    const scelta: SceltaTipologia = { idProfiloPwdDeQim, idProfiloQim, filtroMedico, filtroMedicoAttivo: this.filtroMedicoAttivo }
    if (servizi?.length) {
      const scelti = servizi.filter(({ codice }) => this.serviziScelti.includes(codice))
      scelta.filtroServiziQim = scelti.map(({ codice }) => `,${codice},`).join('')
    }
    if (this.righe.length) scelta.sedeRep = this.sedeRep
    return scelta
  }

  /** One ward, or every ward of the site when none is chosen. */
  private get sedeRep() {
    if (!this.sede) return ''
    if (this.reparto) return `${this.sede},${this.reparto}`
    return this.reparti.map(({ codice }) => `${this.sede},${codice};`).join('')
  }
}
