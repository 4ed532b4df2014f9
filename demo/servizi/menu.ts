import { MENU, vocePer, type Menu } from '../dati/menu'
import { busta, get, Rifiuto, voce, type Argomento } from '../motore'
import type { Sessione } from '../sessioni'
import type { Struttura } from '../struttura'

/** The home's buttons, the menus behind them, and what the operator may do on a screen. */
export default ({ menu, permesso }: Struttura): Argomento => {
  const voci = (sessione: Sessione, id: number, profilo: number) => {
    const nome = (Object.keys(MENU) as Menu[]).find((m) => MENU[m] === id)
    if (!nome) throw new Rifiuto(`Menu inesistente: ${id}`)
    return busta({ children: (menu[nome] ?? []).filter((v) => v.nonPer !== profilo).map((v, i) => vocePer(sessione, v, i)) })
  }

  return {
    servizi: {
      '/zel/qim/vz/ws/menuprofilibottoni/getButtonFromProfile': get('#idProfiloPwdDeQim', () =>
        busta({
          children: [
            { ...voce(MENU.fascicolo, 'icons-qim-90 icon-fascicolo', 'FASCICOLO'), tipo: '1' },
            { ...voce(MENU.azioni, 'icons-qim-90 icon-azioni', 'AZIONI'), tipo: '2' },
          ],
        }),
      ),
      '/zel/qim/vz/ws/menuprofilibottoni/getVideatePortlet': get('#idProfiloPwdDeQim #idBottone', (p, { sessione }) =>
        voci(sessione, p.idBottone, p.idProfiloPwdDeQim),
      ),
      '/zel/qim/vz/ws/menuprofilibottoni/getVideate': get('#idProfiloPwdDeQim #idPortlet', (p, { sessione }) =>
        voci(sessione, p.idPortlet, p.idProfiloPwdDeQim),
      ),
      '/zel/gen/ws/pwd/videatepwd/getbycodvideata': get(
        'codVideata #codModulo #idProfiloPwdDe? #idProfiloPwdDeQim',
        ({ codVideata }, { sessione }) => ({ tipoPermesso: permesso(sessione, codVideata) }),
      ),
      '/zel/gen/ws/pwd/videatepwd/getpermessobycodvideata': get('codVideata #idProfiloPwdDeQim', ({ codVideata }, { sessione }) =>
        permesso(sessione, codVideata),
      ),
    },
  }
}
