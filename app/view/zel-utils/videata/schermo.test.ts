import { expectTypeOf, it } from 'vitest'
import { ControllerModulo } from '@/view/zel-utils/modulo/ControllerModulo'
import { schermo } from './schermo'

interface Peso {
  id: number | null
  il: Date | null
  note: string | null
  esito: string | number | null
  rilevato: 'T' | 'F' | null
}
class PesoController extends ControllerModulo<Peso> {}

type Campi = ReturnType<typeof schermo<Peso, PesoController>>
type Nome<K extends Exclude<keyof Campi, 'c'>> = InstanceType<Campi[K]>['$props']['name']

// Checked by the compiler: a screen cannot name a field that the record lacks, or one of another type.
it('offers each field only names of matching types', () => {
  expectTypeOf<Nome<'Testo'>>().toEqualTypeOf<'note'>()
  expectTypeOf<Nome<'Numero'>>().toEqualTypeOf<'id'>()
  expectTypeOf<Nome<'Data'>>().toEqualTypeOf<'il'>()
  expectTypeOf<Nome<'Spunta'>>().toEqualTypeOf<'note' | 'rilevato'>()
  expectTypeOf<Nome<'Scelta'>>().toEqualTypeOf<'id' | 'note' | 'esito' | 'rilevato'>()
})
