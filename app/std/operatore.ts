import { ZEL } from '@/data/ZEL'

/** Who is signed in, once the module has been entered. */
export const operatore = () => ZEL.moduli.modulo49.operatore

export const idOperatore = () => operatore()?.id

/** The operator as a record names who has written it. */
export function firma() {
  const { id: compilatore, descr: compilatoreNominativo, figuraProfessionale: compilatoreFigProf } = operatore() ?? {}
  return { compilatore, compilatoreNominativo, compilatoreFigProf }
}

/** The operator's name with the professional figure, as a registration shows who is writing it. */
export function descNomeProfUser() {
  const io = operatore()
  return io ? `${io.descr} (${io.figuraProfessionale})` : ''
}
