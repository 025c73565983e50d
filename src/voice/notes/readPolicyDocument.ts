import { aiModels } from '@/core/ai/aiText'
import type { LeadFields } from '@/core/records/lead'
import { oczyscTekst } from '@/core/texts/textTools'
import { callAiGateway } from '@/platform/aiGateway'
import { type Fields, readRecord } from '../answerValues'
import { policyDocumentPrompt } from '../prompts/policyDocumentPrompt'

export const shortestDocument = 80
const longestDocument = 24_000
const headLength = 14_400
const pieceLength = 1500
const tellingWords =
  /zakres|przedmiot ubezpieczenia|suma ubezpieczenia|suma gwarancyjna|świadczeni|ryzyk|coverage|scope|sum insured/i

/**
 * The policy in an insurer's document, as the model answered: trust no value in it. Null for too short a text or no
 * answer. Fails as the gateway does.
 */
export async function readPolicyDocument(documentText: string, lead?: LeadFields): Promise<Fields | null> {
  if (documentText.trim().length < shortestDocument) return null
  const prompt = policyDocumentPrompt(shortenDocument(documentText))
  const answer = await callAiGateway(prompt, {
    model: aiModels.json,
    expectJson: true,
    temperature: 0,
    aiFunction: 'dokumenty',
    about: lead && [lead],
    holdsDocument: true,
  })
  if (!answer) return null
  const fields = readRecord(answer)
  return fields.isPolicy === false ? { isPolicy: false } : fields
}

/** The beginning, and of the rest the pieces that speak of the cover. */
export function shortenDocument(documentText: string): string {
  const text = oczyscTekst(documentText)
  if (text.length <= longestDocument) return text
  const kept = [text.slice(0, headLength)]
  let room = longestDocument - headLength
  for (let start = headLength; start < text.length && room > 0; start += pieceLength) {
    const piece = text.slice(start, start + pieceLength)
    if (!tellingWords.test(piece)) continue
    kept.push(piece)
    room -= piece.length
  }
  return kept.join(' ')
}
