import { leggi, ZelRootServer } from '@/data/http'

/** What a resident is restrained with by prescription at a given moment. */
export async function leggiContenzioniPrescritte(idRicovero: number | null | undefined, al: Date): Promise<readonly string[]> {
  const servizio = `${ZelRootServer}/zel/qim/vz/ws/eventi/contenzioni/listContenzioniPrescritte`
  return (await leggi<{ listaContenzioni: string[] | null } | null>(servizio, { idRicovero, al }))?.listaContenzioni ?? []
}
