// The doctrine that the AI trainer applies. It travels only inside prompts and is long: import this file lazily.
import { trainerKnowledgeEn } from './en'
import { trainerKnowledgePl } from './pl'

const trainerKnowledgeByLanguage = new Map([
  ['pl', trainerKnowledgePl],
  ['en', trainerKnowledgeEn],
])

/** English for a language that has no text of its own. */
export function getTrainerKnowledge(language = 'pl'): string {
  return trainerKnowledgeByLanguage.get(language) ?? trainerKnowledgeEn
}

const polishBlocks = trainerKnowledgePl.trim().split('\n\n')

function polishBlock(heading: string): string {
  return polishBlocks.find((block) => block.startsWith(heading)) ?? ''
}

/** Parts of the Polish text with their headings, in the order asked for. */
export function czesciWiedzyTrenera(...numbers: number[]): string {
  return numbers
    .map((number) => polishBlock(`CZĘŚĆ ${number}:`))
    .filter(Boolean)
    .join('\n\n')
}

export const zasadyPrawdyTrenera = polishBlock('ZASADY PRAWDY')
export const stylTrenera = polishBlock('STYL, W JAKIM PISZESZ DO AGENTA')
