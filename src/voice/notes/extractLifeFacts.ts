import { parseAiJson } from '@/core/ai/aiText'
import type { LeadFields } from '@/core/records/lead'
import { fieldsOf, listOf } from '../answerValues'
import { askNoteAi } from '../askNoteAi'
import { lifeFactsPrompt } from '../prompts/lifeFactsPrompt'

export const shortestFactNote = 25

/** The new facts about the client's life, as the model gave them: `mergeLifeFacts` checks them. */
export async function extractLifeFacts(
  note: string | null | undefined,
  knownLabels: readonly unknown[] = [],
  today = '',
  lead?: LeadFields,
): Promise<unknown[]> {
  if (!note || note.trim().length < shortestFactNote) return []
  const answer = await askNoteAi(lifeFactsPrompt(note, knownLabels, today), {
    json: true,
    temperature: 0,
    about: lead && [lead],
  })
  return answer ? listOf(fieldsOf(parseAiJson(answer)).facts) : []
}
