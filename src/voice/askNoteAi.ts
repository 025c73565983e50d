// Notes are read by AI without anybody asking for it, so an AI that is off or missing is no news worth a toast.
import { aiModels } from '@/core/ai/aiText'
import type { LeadFields } from '@/core/records/lead'
import { hasAi } from '@/core/settings'
import { isAiFunctionEnabled } from '@/platform/aiFlags'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { refusalNotice } from '@/platform/aiRefusal'
import { db, isOffline } from '@/platform/database'

const patienceMs = 60_000

export class AiFailure extends Error {
  override name = 'AiFailure'

  constructor(
    readonly status: number,
    readonly details = '',
  ) {
    super(`AI Gateway error: ${status}`)
  }
}

interface Options {
  json?: boolean
  temperature?: number
  /** Whose note it is. */
  about?: readonly LeadFields[]
}

export function postNotePrompt(prompt: string, { json, temperature, about }: Options) {
  const generationConfig = { temperature, ...(json && { responseMimeType: 'application/json' as const }) }
  const geminiPayload = { contents: [{ parts: [{ text: prompt }] }], generationConfig }
  return postAi(
    { provider: 'anthropic', model: aiModels.fast, geminiPayload },
    { aiFunction: 'notatki', signal: AbortSignal.timeout(patienceMs), about },
  )
}

/** There is an AI that would read the note, and no connection to it. */
export async function isAiOutOfReach(): Promise<boolean> {
  return hasAi && isAiFunctionEnabled('notatki') && (await isOffline(db))
}

/** The answer's text; null when there is no AI to ask: switched off, not configured, or no connection. */
export async function askNoteAi(prompt: string, options: Options): Promise<string | null> {
  if (!isAiFunctionEnabled('notatki') || (await isOffline(db))) return null
  const reply = await postNotePrompt(prompt, options)
  if (refusalNotice(reply)) return null
  if (!reply.ok || reply.answer.error) throw new AiFailure(reply.status, reply.answer.error || reply.answer.details)
  return aiAnswerText(reply.answer).trim()
}
