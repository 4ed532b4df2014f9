import { ICD10, ICD9, type Voce } from '../dati/icd'
import { busta, get, type Argomento, type Servizio } from '../motore'

/** The diagnoses of the International Classification of Diseases, in the editions that profiles use. */
export default (): Argomento => {
  const edizione = (nome: string, voci: Voce[]): Record<string, Servizio> => ({
    [`/zel/qim/vz/ws/icd/${nome}/tree`]: get('node', ({ node }) =>
      busta({
        children: voci
          .filter(({ padre }) => padre === node)
          .map(({ codice, descrizione }) => ({ id: codice, text: descrizione, children: null })),
      }),
    ),
    // Finds codes that begin with the text, and descriptions that contain it. Chapters and blocks are only in the tree.
    [`/zel/qim/vz/ws/icd/${nome}/search`]: get('#idRicovero orderBy codice? desc? exactMatch?', (cercata) => {
      const [codice, desc] = [(cercata.codice ?? '').toUpperCase(), (cercata.desc ?? '').toUpperCase()]
      return voci
        .map((voce, id) => ({ id: id + 1, tipologia: null, range: null, ...voce }))
        .filter((voce) => !voce.codice.includes('-') && voce.padre !== 'root')
        .filter((voce) => (cercata.exactMatch === 'T' ? voce.codice === codice : voce.codice.startsWith(codice)))
        .filter((voce) => voce.descrizione.toUpperCase().includes(desc))
        .sort((a, b) => a.codice.localeCompare(b.codice))
    }),
  })
  return {
    servizi: {
      ...edizione('icd92002', ICD9),
      ...edizione('icd9cm', ICD9),
      ...edizione('icd92007', ICD9),
      ...edizione('icd10', ICD10),
    },
  }
}
