import type { Argomento } from '../motore'

/** How the care plans are set up. */
export default (): Argomento => ({
  impostazioni: {
    '/zel/qim/vz/ws/pai/impostazioni/get': { analisi: 'T' },
    '/zel/qim/vz/ws/pri/impostazioni/get': { analisi: 'T' },
  },
})
