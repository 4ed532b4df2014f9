import { ZelRootServer } from '@/data/http'

/** What the addresses of the round's services begin with. */
export const SERVIZI = `${ZelRootServer}/zel/qim/vz/ws`
