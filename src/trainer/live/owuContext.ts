// What the chosen insurer's terms say: by heart before a talk, and by the words of what was just said.
import { foldHintText } from '@/core/texts/foldText'
import type { KotwicaOwu } from '@/core/records/terms'
import type { Database } from '@/platform/database'
import type { ProduktKatalogu } from '@/terms/catalogue'
import { type Fragment, fragmentyZKotwica, idFragmentowZeSlowami, wczytajFragmenty } from '@/terms/indexReader'

/** Products that are read at the same time: an insurer may have a hundred, and a hint is due in seconds. */
const readAtOnce = 8

const standingAnchors: readonly KotwicaOwu[] = [
  'definitions',
  'exclusions',
  'table',
  'waiting_period',
  'critical_illness',
]
const chunksPerAnchor = 3
const standingLength = 18_000

const wordsLookedUp = 8
const chunksPerWord = 5
const chunksOfProduct = 6
const fragmentLength = 6000
const shortestWord = 4
const stopWords = new Set(
  (
    'oraz ktory ktora ktore jest dla czy jak gdzie kiedy jesli mam co gdy ile aby sie to nie tam tutaj pana pani wie ' +
    'panu bardzo tylko jakies jakas jakis'
  ).split(' '),
)

/** Joined in the order of the catalogue. Nothing is added once the text is longer than `length`. */
async function gather(
  products: readonly ProduktKatalogu[],
  length: number,
  read: (product: ProduktKatalogu) => Promise<string[]>,
): Promise<string> {
  let text = ''
  for (let from = 0; from < products.length && text.length <= length; from += readAtOnce) {
    for (const parts of await Promise.all(products.slice(from, from + readAtOnce).map(read)))
      for (const part of parts) if (text.length <= length) text += part
  }
  return text.trim()
}

function partOf({ name, symbol }: ProduktKatalogu, chunks: readonly Fragment[], note = ''): string {
  return chunks.map(({ text }) => `PRODUKT: ${name} (${symbol || 'OWU'})${note}\n${text ?? ''}\n\n`).join('')
}

/** The chapters on which questions mostly turn. */
export function loadInsurerOwuContext(db: Database, products: readonly ProduktKatalogu[]): Promise<string> {
  return gather(products, standingLength, (product) =>
    Promise.all(
      standingAnchors.map(async (anchor) =>
        partOf(product, await fragmentyZKotwica(db, product.id, anchor, chunksPerAnchor), ` - ${anchor}`),
      ),
    ),
  )
}

/** What cannot be read is left out: a hint without the terms is better than none. */
export async function owuContextForFragment(
  db: Database,
  products: readonly ProduktKatalogu[],
  fragment: string,
): Promise<string> {
  const spoken = foldHintText(fragment).split(' ')
  const words = [...new Set(spoken)]
    .filter((word) => word.length >= shortestWord && !stopWords.has(word))
    .slice(0, wordsLookedUp)
  if (words.length === 0) return ''

  return gather(products, fragmentLength, async (product) => {
    try {
      const ids = await idFragmentowZeSlowami(db, product.id, words, chunksPerWord)
      return [partOf(product, await wczytajFragmenty(db, product.id, ids.slice(0, chunksOfProduct)))]
    } catch (error) {
      console.warn('[TrenerAI] pominięty błąd:', error)
      return []
    }
  })
}
