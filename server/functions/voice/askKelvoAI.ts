import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { perDay } from '../frame/throttle'

const maxPromptLength = 200_000

const turn = z
  .object({ role: z.enum(['user', 'model']).default('user'), parts: z.array(z.object({ text: z.string() })).min(1) })
  .transform(({ role, parts }) => ({ role, text: parts.map((part) => part.text).join('\n') }))

export default serverFunction({
  caller: 'signed-in',
  throttle: perDay('LIMIT_AI_PER_DAY'),
  body: z.object({
    provider: z.string().optional(),
    model: z.string().optional(),
    geminiPayload: z.object({
      contents: z
        .array(turn)
        .min(1)
        .refine((turns) => turns.reduce((length, { text }) => length + text.length, 0) <= maxPromptLength),
      generationConfig: z
        .object({
          temperature: z.number().min(0).max(2),
          maxOutputTokens: z.int().min(1).max(32_000),
          responseMimeType: z.string(),
        })
        .partial()
        .default({}),
      tools: z.array(z.unknown()).default([]),
    }),
  }),
  aiSwitch({ body, request }) {
    if (body.geminiPayload.tools.length > 0) return 'detektyw'
    const named = request.headers['x-ai-function']
    return named === 'notatki' || named === 'dokumenty' ? named : 'asystent'
  },
  async handle({ body, providers, signal }) {
    const { contents, generationConfig, tools } = body.geminiPayload
    const { text, sources } = await providers.ai.generate({
      vendor: body.provider,
      model: body.model,
      contents,
      json: generationConfig.responseMimeType === 'application/json',
      temperature: generationConfig.temperature,
      maxOutputTokens: generationConfig.maxOutputTokens,
      search: tools.length > 0,
      signal,
    })
    const groundingMetadata = { groundingChunks: sources.map((web) => ({ web })) }
    return { candidates: [{ content: { parts: [{ text }] }, groundingMetadata }] }
  },
})
