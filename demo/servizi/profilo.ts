import type { Argomento } from '../motore'

/** Rules that a profile sets for every screen. */
export default (): Argomento => ({
  impostazioni: {
    '/zel/qim/vz/ws/genQim/retrodatazione/getbyidprofilo': [{ consenti: 'T', tipo: 2, nOre: 48 }],
  },
})
