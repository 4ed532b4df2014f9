import { inRighe, type Righe } from '@/data/http'
import { numero, righe, spunta, testo, valore, type RecordDi } from '@/data/RecordStore'

/** A product that was used, in the order of application where that counts. */
const usato = { aic: valore, codArticolo: valore, idCassetto: valore, idLesione: valore, ordine: numero }
export type Usato = RecordDi<typeof usato>

export const medicazione = {
  id: numero,
  note: testo,
  lesioneMedDett: righe(usato),
  _tmp_abilitaOrdine: spunta,
}
export type Medicazione = RecordDi<typeof medicazione>

export interface Prodotto {
  /** Its code, by which it is found again. */
  aic: string | number
  codArticolo: string | number
  idCassetto: number
  descrizioneFormatted: string
}

export interface Cassetto {
  id: number
  descrizione: string
  listaFarmaci: Righe<Prodotto>
}

type Chiave = Pick<Usato, 'aic' | 'idCassetto'>
const stesso = (a: Chiave, b: Chiave) => String(a.aic) === String(b.aic) && String(a.idCassetto) === String(b.idCassetto)

/** Where a product stands among those used, or -1. */
export const postoDi = (usati: readonly Usato[], prodotto: Chiave) => usati.findIndex((usato) => stesso(usato, prodotto))

/** The products used as they are sent: by drawer, each with its place in the order of application, or without any. */
export const daCassetti = (cassetti: readonly Cassetto[], usati: readonly Usato[], inOrdine: boolean): Usato[] =>
  cassetti.flatMap(({ listaFarmaci }) =>
    inRighe(listaFarmaci).flatMap((prodotto) => {
      const posto = postoDi(usati, prodotto)
      return posto < 0 ? [] : { ...usati[posto]!, ordine: inOrdine ? posto + 1 : null }
    }),
  )
