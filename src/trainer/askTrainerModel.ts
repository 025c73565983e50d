import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { type AiGatewayResponse, aiAnswerText, postAi, type PostAiOptions } from '@/platform/aiGateway'
import { refusalNotice } from '@/platform/aiRefusal'
import { limitedSignal } from '@/platform/limitedSignal'
import { pause } from '@/platform/pause'

export const trainerModel = 'gemini-3-flash-preview'

/** The AI is switched off or missing: asking again does not help, and the message says why. */
export class NoTrainerModel extends Error {
  override name = 'NoTrainerModel'
}

const patienceMs = 120_000
const pauseMs = 2000

/** Tries twice. Empty when the model gave no text; the log then says why. */
export async function askTrainerModel(
  prompt: string,
  temperature: number,
  signal: AbortSignal,
  client?: LeadFields,
): Promise<string> {
  const about = client && [client]
  const ask = () => askOnce(prompt, temperature, { signal: limitedSignal(patienceMs, signal), about })
  const answer = await ask().catch(async (error: unknown) => {
    if (error instanceof NoTrainerModel || signal.aborted) throw error
    await pause(pauseMs)
    signal.throwIfAborted()
    return ask()
  })
  const text = aiAnswerText(answer).trim()
  if (!text) console.warn(emptyAnswer(answer))
  return text
}

async function askOnce(prompt: string, temperature: number, options: PostAiOptions): Promise<AiGatewayResponse> {
  const contents = [{ parts: [{ text: prompt }] }]
  const geminiPayload = { contents, generationConfig: { temperature } }
  const reply = await postAi({ model: trainerModel, geminiPayload }, options)
  const notice = refusalNotice(reply)
  if (notice) throw new NoTrainerModel(notice)
  if (!reply.ok) throw new Error(translate('sek.TrenerAI.bladSerwera', { status: reply.status }))
  return reply.answer
}

function emptyAnswer({ promptFeedback, candidates }: AiGatewayResponse): string {
  return translate('sek.TrenerAI.pustaOdpowiedzAiBlockreasonFinishreason', {
    p0: promptFeedback?.blockReason ?? 'brak',
    p1: candidates?.[0]?.finishReason ?? 'brak',
  })
}
