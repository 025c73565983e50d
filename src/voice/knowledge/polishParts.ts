// Pieces of the Polish text, which the trainer's own prompts use whatever the interface language.
import trainerKnowledgePl from './pl'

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
