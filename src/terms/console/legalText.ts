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
/** "Artykuł 9 ust. 2 stosuje się" goes on as a sentence does. */
const titleOrEnd = String.raw`(?![\p{L}\d]|[^\S\n]+\p{Ll})`

/** The usual heading may stand anywhere; official texts that have none of it begin a line with another. */
const headings = [
  String.raw`Art\.\s*(${number})\.`,
  String.raw`(?<=^|\n)[^\S\n]*(?:Artykuł|ARTYKUŁ)\s+(${number})${titleOrEnd}`,
  String.raw`(?<=^|\n)[^\S\n]*(?:Rekomendacja|REKOMENDACJA|Wytyczna|WYTYCZNA)\s+(?:nr\s+)?(\d+(?:\.\d+)*)${titleOrEnd}`,
]

/** Cuts before each heading. What stands before the first one, and a small "art." in a sentence, make no article. */
export function splitIntoArticles(legalText: string): LegalArticle[] {
  const pattern = headings.find((one) => new RegExp(one, 'u').test(legalText))
  if (!pattern) return []
  const found = [...legalText.matchAll(new RegExp(pattern, 'gu'))]
  return found.map(({ index, 0: title, 1: name }, place) => ({
    articleLabel: /^\s*(?:Art|ART)/.test(title) ? `Art. ${name}` : title.trim(),
    chunkId: `art-${name}`,
    text: legalText.slice(index, found[place + 1]?.index).trim(),
  }))
}
