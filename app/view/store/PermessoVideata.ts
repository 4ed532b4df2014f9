import { ZelRootServer } from '@/data/http'
import { ZEL, type Permesso } from '@/data/ZEL'
import { leggiCondivisa } from '@/std/servizi'

/** What the user may do on a screen, by the code under which the menus know it. */
export async function leggiPermessoVideata(codVideata: string) {
  const { idProfiloPwdDeQim } = ZEL.parametriGenerali
  const videata = await leggiCondivisa<{ tipoPermesso: Permesso | null } | null>(
    `${ZelRootServer}/zel/gen/ws/pwd/videatepwd/getbycodvideata`,
    { codVideata, codModulo: 49, idProfiloPwdDeQim },
  )
  return videata?.tipoPermesso
}
