/*
 * Sends masked notes to the AI and returns the JSON object of its answer, or an empty object when
 * there is too little to read or the answer has another shape.
 */
import { maskSensitiveData } from '@/core/ai/aiText'
import type { LeadFields } from '@/core/records/lead'
import { callAiGateway } from '@/platform/aiGateway'
import { needsDraftPrompt } from './prompts/needsDraftPrompt'

const shortestSources = 20
const longestSources = 12_000

/** Asks for a draft of a needs analysis. Its codes and evidence are not checked here. */
export async function draftApkFromNotes(
  sources: string,
  today = '',
  lead?: LeadFields,
): Promise<Record<string, unknown>> {
  // Tolerates null in spite of the type. Fewer than 20 characters after trimming cost no call.
  if ((sources ?? '').trim().length < shortestSources) return {}
  // Masked before it is cut: the other way round, the cut could split a number and leave a piece
  // that the mask no longer recognises.
  const prompt = needsDraftPrompt(maskSensitiveData(sources).slice(0, longestSources), today)
  const text = await callAiGateway(prompt, {
    expectJson: true,
    temperature: 0,
    provider: 'anthropic',
    about: lead && [lead],
  })
  // An empty answer gives an empty object, but text that is not valid JSON throws to the caller.
  const answer: unknown = text ? JSON.parse(text) : null
  // Arrays and null are also of type "object", so both are ruled out by name before the cast.
  return answer !== null && typeof answer === 'object' && !Array.isArray(answer)
    ? (answer as Record<string, unknown>)
    : {}
}
