import { aiModels, parseAiJson, stripSpacedDashes } from '@/core/ai/aiText'
import type { Lead } from '@/core/records/lead'
import { currentLanguage } from '@/core/texts/text'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { refusalNotice } from '@/platform/aiRefusal'
import { type Fields, fieldsOf, textOf } from '../answerValues'

/** Without an answer, a `notice` says why asking again will not help. With neither, the attempt failed. */
export interface Advice<Answer> {
  answer: Answer | null
  notice?: string
}

interface Question<Answer> {
  prompt: (knowledge: string) => string
  about: readonly Lead[]
  temperature: number
  /** Null when the model said nothing of use. */
  read: (fields: Fields) => Answer | null
  logAs: string
}

const patienceMs = 90_000

/** Never throws and shows nothing: the window that asked tells the outcome, and the morning's coach keeps quiet. */
export async function askTrainer<Answer>(question: Question<Answer>): Promise<Advice<Answer>> {
  try {
    const { getTrainerKnowledge } = await import('../knowledge/trainerKnowledge')
    const knowledge = await getTrainerKnowledge(currentLanguage())
    const geminiPayload = {
      contents: [{ parts: [{ text: question.prompt(knowledge) }] }],
      generationConfig: { temperature: question.temperature, responseMimeType: 'application/json' as const },
    }
    const reply = await postAi(
      { provider: 'anthropic', model: aiModels.json, geminiPayload },
      { signal: AbortSignal.timeout(patienceMs), about: question.about },
    )
    const notice = refusalNotice(reply)
    if (notice) return { answer: null, notice }
    if (!reply.ok) throw new Error(`AI Gateway error: ${reply.status}`)
    return { answer: question.read(fieldsOf(stripSpacedDashes(parseAiJson(aiAnswerText(reply.answer))))) }
  } catch (error) {
    console.error(question.logAs, error)
    return { answer: null }
  }
}

/** The named texts of an answer, without the empty ones. A model may spell "nothing to say" as the word null. */
export function answerTexts<Key extends string>(fields: Fields, keys: readonly Key[]): Partial<Record<Key, string>> {
  const texts = keys.map((key) => [key, textOf(fields[key])]).filter(([, text]) => text && text !== 'null')
  return Object.fromEntries(texts)
}
