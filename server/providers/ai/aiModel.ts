import { aiModels } from '@/core/ai/aiText'
import type { Settings } from '../../settings'
import { type AiModel, NotConfigured } from '../contract'
import { type VendorRequest, vendors } from './vendors'

type AiSettings = Pick<Settings, 'aiKeys' | 'AI_DEFAULT_MODEL' | 'AI_MODEL_MAP'>

const timeoutMs = 170_000

/**
 * The model that serves a wish: the operator's replacement for it, else the wish itself if the app knows that model,
 * else the default. Only models of vendors with a key count.
 */
export function chooseModel(settings: AiSettings, wish: { vendor?: string; model?: string }) {
  const usable = Object.keys(vendors).filter((name) => settings.aiKeys[name])
  const replacements = new Map(
    settings.AI_MODEL_MAP?.split(',').map((pair) => pair.trim().split('=') as [string, string]),
  )
  const candidates = [
    replacements.get(wish.model ?? ''),
    Object.values<string>(aiModels).find((model) => model === wish.model),
    settings.AI_DEFAULT_MODEL,
    ...[...usable.filter((name) => name === wish.vendor), ...usable].map((name) => vendors[name].defaultModel),
  ]
  for (const model of candidates) {
    const vendor = usable.find((name) => model?.startsWith(vendors[name].modelPrefix))
    if (model && vendor) return { vendor, model }
  }
  throw new NotConfigured()
}

export function aiModel(settings: AiSettings): AiModel {
  async function generate(request: Omit<VendorRequest, 'model'> & { model?: string }) {
    const { vendor, model } = chooseModel(settings, request)
    const signal = request.signal ?? AbortSignal.timeout(timeoutMs)
    const answer = await vendors[vendor].generate(settings.aiKeys[vendor], { ...request, model, signal })
    return request.json ? { ...answer, text: withoutCodeFence(answer.text) } : answer
  }

  return {
    generate,
    async readImages(images, { prompt, json }) {
      return (await generate({ contents: [{ role: 'user', text: prompt }], images, json, temperature: 0 })).text
    },
  }
}

function withoutCodeFence(text: string): string {
  return text.match(/^\s*```(?:json)?([\s\S]*)```\s*$/)?.[1].trim() ?? text
}
