import { vi } from 'vitest'
import { ZEL, type Operatore } from '@/data/ZEL'
import { apriPagina } from './pagine'
import type { Rete } from './rete'
import type { Utente } from './utente'

const VIDEATA = 'VZ.menuAzioni.terapie.SomministrazioneTerapie'
const GIRO = {
  videata: VIDEATA,
  classe: 'Generali.pageStdAzioni.PageStdAzioni',
  zelConfig: {
    percorsoVideata: VIDEATA,
    nomeVideata: 'Somministrazione Terapie',
    tipo: 2 as const,
    permesso: 'S' as const,
  },
}

/** Opens the therapy round for a resident, and reads what it has to say at first. */
export async function apriGiro(idRicovero: number) {
  ZEL.moduli.modulo49.operatore = { id: 501 } as Operatore
  Object.assign(ZEL.parametriGenerali, { idProfiloQim: 11, idProfiloPwdDeQim: 4101 })
  const utente = await apriPagina(GIRO, idRicovero)
  await utente.legge()
  return utente
}

/** Chooses an entry of the list that has opened: what became of a dose, or what is to be done with it. */
export async function sceglieVoce({ rete }: Utente, testo: string) {
  const voci = [...document.querySelectorAll<HTMLElement>('dialog li button')]
  voci.find((voce) => voce.textContent.trim().endsWith(testo))!.click()
  await rete.quiete()
}

/** The doses that were confirmed. */
export const dosiInviate = ({ scritte }: Rete) =>
  scritte
    .filter(({ servizio }) => servizio === 'somm/insert')
    .flatMap(({ corpo }) => corpo as unknown as Record<string, unknown>[])

/** Waits for a window that was asked for: its file comes when it is first shown. */
export async function siApre({ rete }: { rete: Rete }) {
  await rete.quiete()
  await vi.dynamicImportSettled()
  await rete.quiete()
}
