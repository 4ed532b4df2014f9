import { ZelRootServer, type Parametri } from '@/data/http'
import { ZEL, type Permesso } from '@/data/ZEL'
import { leggiCondivisa } from '@/std/servizi'

/**
 * What the user may do on a screen, by the code under which the menus know it; some screens are asked about with more than that.
 */
export async function leggiPermessoVideata(codVideata: string, altri?: Parametri) {
  const { idProfiloPwdDeQim } = ZEL.parametriGenerali
  const [videata] = await leggiCondivisa<{ tipoPermesso: Permesso | null }>(
    `${ZelRootServer}/zel/gen/ws/pwd/videatepwd/getbycodvideata`,
    { codVideata, codModulo: 49, ...altri, idProfiloPwdDeQim },
  )
  return videata?.tipoPermesso
}
