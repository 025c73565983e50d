import { askOutside } from '../askOutside'
import type { AiModel, AiRequest } from '../contract'

export interface VendorRequest extends AiRequest {
  model: string
  images?: { mime: string; data: string }[]
}

export interface Vendor {
  /** How the names of its models begin. */
  modelPrefix: string
  defaultModel: string
  generate(key: string, request: VendorRequest): ReturnType<AiModel['generate']>
}

interface AnthropicAnswer {
  content: { text?: string; citations?: { url?: string; title?: string }[] | null }[]
}

const anthropic: Vendor = {
  modelPrefix: 'claude',
  defaultModel: 'claude-haiku-4-5-20251001',
  async generate(key, { model, contents, images = [], json, temperature, maxOutputTokens, search, signal }) {
    const pictures = images.map(({ mime, data }) => ({
      type: mime === 'application/pdf' ? 'document' : 'image',
      source: { type: 'base64', media_type: mime, data },
    }))
    const answer = await askOutside<AnthropicAnswer>('AI', 'https://api.anthropic.com/v1/messages', {
      headers: { 'x-api-key': key, 'anthropic-version': '2023-06-01' },
      signal,
      body: {
        model,
        max_tokens: maxOutputTokens ?? 8192,
        temperature: temperature && Math.min(temperature, 1),
        system: json ? 'Answer with JSON only: no code fence, no words before or after it.' : undefined,
        tools: search ? [{ type: 'web_search_20250305', name: 'web_search', max_uses: 5 }] : undefined,
        messages: contents.map(({ role, text }, index) => ({
          role: role === 'model' ? 'assistant' : 'user',
          content: [...(index === 0 ? pictures : []), { type: 'text', text }],
        })),
      },
    })
    const blocks = answer?.content ?? []
    const citations = blocks.flatMap((block) => block.citations ?? [])
    return {
      text: blocks.map((block) => block.text ?? '').join(''),
      sources: citations.flatMap(({ url, title }) => (url ? [{ uri: url, title: title ?? url }] : [])),
    }
  },
}

interface GeminiAnswer {
  candidates?: {
    content?: { parts?: { text?: string }[] }
    groundingMetadata?: { groundingChunks?: { web?: { uri: string; title: string } }[] }
  }[]
}

const gemini: Vendor = {
  modelPrefix: 'gemini',
  defaultModel: 'gemini-3-flash-preview',
  async generate(key, { model, contents, images = [], json, temperature, maxOutputTokens, search, signal }) {
    const pictures = images.map(({ mime, data }) => ({ inlineData: { mimeType: mime, data } }))
    const url = `https://generativelanguage.googleapis.com/v1beta/models/${encodeURIComponent(model)}:generateContent`
    const answer = await askOutside<GeminiAnswer>('AI', url, {
      headers: { 'x-goog-api-key': key },
      signal,
      body: {
        contents: contents.map(({ role, text }, index) => ({
          role,
          parts: [...(index === 0 ? pictures : []), { text }],
        })),
        generationConfig: { temperature, maxOutputTokens, responseMimeType: json ? 'application/json' : undefined },
        tools: search ? [{ google_search: {} }] : undefined,
      },
    })
    const [candidate] = answer?.candidates ?? []
    return {
      text: candidate?.content?.parts?.map((part) => part.text ?? '').join('') ?? '',
      sources: candidate?.groundingMetadata?.groundingChunks?.flatMap((chunk) => chunk.web ?? []) ?? [],
    }
  },
}

export const vendors: Record<string, Vendor> = { anthropic, gemini }
