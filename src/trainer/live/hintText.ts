// A hint may hold labelled blocks: "UWAGA:" for the agent's eyes, "PRZECZYTAJ:" to be read out word for word.
import { foldHintText } from '@/core/texts/foldText'

export interface HintBlock {
  type: 'uwaga' | 'przeczytaj' | 'plain'
  text: string
}

const label = /(?<!\w)(UWAGA|PRZECZYTAJ):\s*/g

/** What stands before the first label belongs to no block. */
export function parseHintBlocks(hint: string | null | undefined): HintBlock[] {
  if (!hint) return []
  const labels = [...hint.matchAll(label)]
  if (labels.length === 0) return [{ type: 'plain', text: hint.trim() }]
  return labels
    .map((found, place): HintBlock => {
      const text = hint.slice(found.index + found[0].length, labels[place + 1]?.index).trim()
      return { type: found[1] === 'UWAGA' ? 'uwaga' : 'przeczytaj', text }
    })
    .filter(({ text }) => text)
}

export function stripHintLabels(hint: string | null | undefined): string {
  return (hint ?? '').replace(label, '').replace(/\s+/g, ' ').trim()
}

export function significantWords(text: string): string[] {
  return foldHintText(text)
    .split(' ')
    .filter((word) => word.length > 3)
}

const questionWords =
  /\b(czy|ile|kiedy|gdzie|dlaczego|po co|co z|a co|a jesli|a jak|jak to|jak dlugo|czym|kto|jaki|jaka|jakie|ktory|ktora)\b/
const topicWords = /\b(bezpieczn|koszt|drog|konkurenc|(cena|cene|ceny|rodo)\b)/

/** Speech comes without question marks. */
export function isQuestion(text: string): boolean {
  const folded = foldHintText(text)
  return questionWords.test(folded) || topicWords.test(folded)
}

const fewestWords = 5
const readAloudShare = 0.6

/** Whether the speaker is only reading the last hints out. */
export function repeatsReadAloud(fragment: string, hints: readonly string[]): boolean {
  const words = significantWords(fragment)
  if (words.length < fewestWords) return false
  const blocks = hints.flatMap(parseHintBlocks).filter(({ type }) => type === 'przeczytaj')
  const given = new Set(blocks.flatMap(({ text }) => significantWords(text)))
  return words.filter((word) => given.has(word)).length >= readAloudShare * words.length
}
