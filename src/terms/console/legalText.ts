/** The legal acts that are added with one press. */
export const legalActPresets: readonly { shortCode: string; name: string }[] = [
  { shortCode: 'KC', name: 'Kodeks Cywilny — umowa ubezpieczenia (art. 805-834)' },
  { shortCode: 'U.DYSTRYBUCJA', name: 'Ustawa o dystrybucji ubezpieczeń' },
  { shortCode: 'U.OBOWIAZKOWE', name: 'Ustawa o ubezpieczeniach obowiązkowych, UFG i PBUK' },
  { shortCode: 'U.AML', name: 'Ustawa o przeciwdziałaniu praniu pieniędzy (AML)' },
  { shortCode: 'RODO', name: 'RODO' },
  { shortCode: 'U.KONSUMENT', name: 'Ustawa o prawach konsumenta' },
  { shortCode: 'U.DZIALALNOSC', name: 'Ustawa o działalności ubezpieczeniowej i reasekuracyjnej' },
  { shortCode: 'KNF', name: 'Wytyczne/rekomendacje KNF' },
]

export interface LegalArticle {
  articleLabel: string
  chunkId: string
  text: string
}

const number = String.raw`\d+[\p{L}\d_\u00B9\u00B2\u00B3\u2070-\u2079]*`
const heading = new RegExp(String.raw`^Art\.\s*(${number})\.`, 'u')
const beforeHeading = new RegExp(String.raw`(?=Art\.\s*${number}\.)`, 'u')

/** Cuts before each heading. What stands before the first one, and a small "art." in a sentence, make no article. */
export function splitIntoArticles(legalText: string): LegalArticle[] {
  return legalText.split(beforeHeading).flatMap((piece) => {
    const text = piece.trim()
    const found = heading.exec(text)?.[1]
    return found ? [{ articleLabel: `Art. ${found}`, chunkId: `art-${found}`, text }] : []
  })
}
