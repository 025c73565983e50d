// Finds insurers, products and riders by names that people remember in part, type without accents or dictate.
import { foldAccents } from './foldText'

/** So many letters are compared: Polish declines the ends of words. */
const comparedLetters = 5
const shortestToken = 3
const leastShareOfDictated = 0.5

/** They stand in the names of so many products that they tell none apart. */
const genericWords = ['umowa', 'dodatkowa', 'ubezpieczenie', 'ubezpieczenia', 'wypadek', 'przypadek']

/** "+" belongs to a word, because some products differ in it alone. */
function nameWords(name: unknown): string[] {
  return foldAccents(name)
    .split(/[^a-z0-9+]+/)
    .filter(Boolean)
}

export function tokenyNazwy(name: unknown): string[] {
  return nameWords(name).filter((word) => word.length >= shortestToken && !genericWords.includes(word))
}

/** How many of the tokens begin like one of the words. */
export function countSharedTokens(tokens: readonly string[], words: readonly string[]): number {
  return tokens.filter((token) => words.some((word) => word.startsWith(token.slice(0, comparedLetters)))).length
}

interface Named {
  label: string
  hint?: string
  /** Other names under which it is found. */
  search?: string
}

/** The options that hold every typed word, those that begin with the typed text first. */
export function filtrujOpcje<Option extends Named>(options: readonly Option[], typed: string): Option[] {
  const words = nameWords(typed)
  if (words.length === 0) return [...options]
  const found = options.filter(({ label, hint, search }) => {
    const searched = foldAccents(`${label} ${hint ?? ''} ${search ?? ''}`)
    return words.every((word) => searched.includes(word))
  })
  const start = foldAccents(typed).trim()
  const beginsSo = ({ label }: Option) => foldAccents(label).startsWith(start)
  return [...found.filter(beginsSo), ...found.filter((option) => !beginsSo(option))]
}

/** The option that was meant by a dictated name, or null when none is close enough. */
export function dopasujOpcjeDoTekstu<Option extends Named>(options: readonly Option[], spoken: string): Option | null {
  const tokens = [...tokenyNazwy(spoken), ...nameWords(spoken).filter((word) => word.length === 2)]
  const best = bestOf(options, ({ label }) => countSharedTokens(tokens, nameWords(label)) / tokens.length)
  return best && best.score >= leastShareOfDictated ? best.item : null
}

/** The first of those with the highest score. */
export function bestOf<Item>(items: readonly Item[], scoreOf: (item: Item) => number) {
  let best: { item: Item; score: number } | null = null
  for (const item of items) {
    const score = scoreOf(item)
    if (score > (best?.score ?? 0)) best = { item, score }
  }
  return best
}
