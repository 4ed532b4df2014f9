import { GdsStore } from '@/view/pelmora/schede/schede/gds/Gds'
import { GdsController } from '@/view/pelmora/schede/schede/gds/GdsController'

/** It asks the questions of the GDS; its registrations and what a score means are its own. */
export class AdlController extends GdsController {
  override tipoTestata = 'Adl'
  override store = new GdsStore('/zel/qim/vz/ws/skval/adl')
}
