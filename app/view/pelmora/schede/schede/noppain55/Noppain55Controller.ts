import { RecordStore } from '@/data/RecordStore'
import { ControllerNoppain } from '@/view/pelmora/schede/schede/noppain/ControllerNoppain'
import { osservazioni, type Osservazioni } from '@/view/pelmora/schede/schede/noppain/Noppain'

/** The form without a body: the marks of a registration stay as they are. */
export class Noppain55Controller extends ControllerNoppain<Osservazioni> {
  store = new RecordStore(osservazioni, '/zel/qim/vz/ws/skval/noppain')
  protected override get massimo() {
    return 55
  }
}
