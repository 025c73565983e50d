// Every AI feature reaches its model through the server function `askKelvoAI`; the client holds no key.
import type { AiFunctionKey } from '@/core/ai/aiFunctions'
import { aiModels, cleanAiJson } from '@/core/ai/aiText'
import { personalDataFilter } from '@/core/ai/personalData'
import type { LeadFields } from '@/core/records/lead'
import { hasAi } from '@/core/settings'
import { NOT_CONFIGURED, stopIfRefused } from './aiRefusal'
import { callFunction, type CallResult } from './callFunction'

type AiProvider = 'anthropic' | 'gemini'

export interface AiGatewayRequest {
  provider?: AiProvider
  model?: string
  /** Has this name and shape whichever the provider. */
  geminiPayload: {
    contents: { parts: { text: string }[] }[]
    generationConfig?: {
      temperature?: number
      responseMimeType?: 'application/json'
      thinkingConfig?: { thinkingLevel: 'low' }
    }
    tools?: { google_search: object }[]
    safetySettings?: { category: string; threshold: string }[]
  }
}

export interface AiGatewayResponse {
  candidates?: {
    content?: { parts?: { text?: string }[] }
    finishReason?: string
    groundingMetadata?: { groundingChunks?: { web?: { uri: string; title?: string } }[] }
  }[]
  promptFeedback?: { blockReason?: string }
  details?: string
}

export interface PostAiOptions {
  /** The office's switch that the call falls under; `asystent` when none is named. */
  aiFunction?: Extract<AiFunctionKey, 'asystent' | 'notatki' | 'dokumenty'>
  signal?: AbortSignal
  /** The clients of whom the question speaks: the names that their records know do not leave the house. */
  about?: readonly LeadFields[]
  /** The question holds a document, in which only a first name beside its surname is surely a client's. */
  holdsDocument?: boolean
  /** It looks for a number, a company or a person, and so has to name them. */
  isSearch?: boolean
}

export interface AiCallOptions extends PostAiOptions {
  model?: string
  /** Asks for JSON and frees the answer of what surrounds it. */
  expectJson?: boolean
  temperature?: number
  provider?: AiProvider
}

/**
 * Sends a request, where there is an AI, and shows nothing. `refusalNotice` gives the sentence for a switched-off or
 * missing service. What identifies people leaves the request and returns into the answer.
 */
export async function postAi(
  request: AiGatewayRequest,
  { aiFunction, signal, about, holdsDocument, isSearch }: PostAiOptions = {},
): Promise<Pick<CallResult<AiGatewayResponse>, 'ok' | 'status' | 'answer'>> {
  if (!hasAi) return { ok: false, status: NOT_CONFIGURED, answer: {} }
  const options = { signal, headers: aiFunction && { 'X-AI-Function': aiFunction } }
  if (isSearch) return callFunction('askKelvoAI', request, options)

  const { hide, restore } = personalDataFilter(about, { wholeNamesOnly: holdsDocument })
  const { contents, generationConfig } = request.geminiPayload
  const hidden = contents.map(({ parts }) => ({ parts: parts.map(({ text }) => ({ text: hide(text) })) }))
  const geminiPayload = { ...request.geminiPayload, contents: hidden }
  const reply = await callFunction<AiGatewayResponse>('askKelvoAI', { ...request, geminiPayload }, options)
  for (const part of reply.answer.candidates?.flatMap(({ content }) => content?.parts ?? []) ?? []) {
    if (part.text) part.text = restore(part.text, !!generationConfig?.responseMimeType)
  }
  return reply
}

export function aiAnswerText(answer: AiGatewayResponse): string {
  return answer.candidates?.[0]?.content?.parts?.[0]?.text ?? ''
}

/** The model's answer, or null when it has no text. Throws an `AiRefusal` after telling the person why. */
export async function callAiGateway(prompt: string, options: AiCallOptions = {}): Promise<string | null> {
  const { provider = 'anthropic', model = aiModels.fast, temperature = 0.3, expectJson = false } = options
  const geminiPayload: AiGatewayRequest['geminiPayload'] = {
    contents: [{ parts: [{ text: prompt }] }],
    generationConfig: expectJson ? { temperature, responseMimeType: 'application/json' } : { temperature },
  }
  const reply = await postAi({ provider, model, geminiPayload }, options)
  stopIfRefused(reply)
  if (!reply.ok) throw new Error(`AI Gateway error: ${reply.status}`)

  const text = aiAnswerText(reply.answer)
  if (!text) return null
  return expectJson ? cleanAiJson(text) : text.trim()
}
