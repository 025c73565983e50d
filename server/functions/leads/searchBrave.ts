import { z } from 'zod'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import { serverFunction } from '../frame/serverFunction'
import { perDay } from '../frame/throttle'
import { searchWeb } from './detektywKelvoAgent/searchWeb'
import { say } from '../../say'

export default serverFunction({
  caller: 'signed-in',
  aiSwitch: 'detektyw',
  throttle: perDay('LIMIT_RESEARCH_PER_DAY'),
  body: z.object({ query: z.string().trim().min(1).max(400), count: z.int().min(1).max(20).default(8) }),
  async handle({ body, providers }) {
    try {
      return { web: { results: await searchWeb(providers.search, [body.query], body.count) } }
    } catch (error) {
      // Callers show the beginning of a failed answer as it is, so it is plain text.
      if (error instanceof NotConfigured) return new Response(say('server.notConfigured'), { status: 501 })
      if (error instanceof ProviderFailure) return new Response(say('server.outsideFailed'), { status: 502 })
      throw error
    }
  },
})
