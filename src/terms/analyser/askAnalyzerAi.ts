import { aiModels, parseAiJson } from '@/core/ai/aiText'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { refusalNotice } from '@/platform/aiRefusal'

const errorKeys: Record<number, string> = {
  429: 'owuAnalyzer.errorTooManyRequests',
  503: 'owuAnalyzer.errorServerBusy',
}

/** Whatever the service says of a refusal is told to the person who asked. */
export async function askAnalyzerAi(prompt: string, about?: readonly LeadFields[]): Promise<string> {
  const geminiPayload = {
    contents: [{ parts: [{ text: prompt }] }],
    generationConfig: { temperature: 0.1, responseMimeType: 'application/json' } as const,
  }
  const reply = await postAi({ provider: 'anthropic', model: aiModels.json, geminiPayload }, { about })
  if (!reply.ok) {
    const key = errorKeys[reply.status]
    const notice = refusalNotice(reply) || (key && translate(key))
    throw notice ? new UserError(notice) : new Error(`${translate('owuAnalyzer.errorServer')}: ${reply.status}`)
  }
  return aiAnswerText(reply.answer)
}

export type AnswerFields = Record<string, unknown>

/** Null for what holds no object. */
export function readAnswer(text: string): AnswerFields | null {
  try {
    const answer = parseAiJson(text)
    return typeof answer === 'object' && answer !== null && !Array.isArray(answer) ? (answer as AnswerFields) : null
  } catch {
    return null
  }
}

/** Models like to answer with lists and objects where a text was asked for. */
export function asText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (Array.isArray(value)) return value.map(asText).filter(Boolean).join('\n')
  if (typeof value !== 'object') return String(value)
  return Object.entries(value)
    .map(([name, part]) => `${name}: ${asText(part)}`)
    .join('\n')
}
