import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { perDay } from '../frame/throttle'

export default serverFunction({
  caller: 'signed-in',
  aiSwitch: 'dyktafon',
  throttle: perDay('LIMIT_TRANSCRIPTIONS_PER_DAY'),
  maxMegabytes: 40,
  query: z.object({
    mime: z
      .string()
      .regex(/^(audio|video)\/[\w.+-]+(;.*)?$/)
      .default('audio/webm'),
    lang: z
      .string()
      .regex(/^[a-z]{2}$/)
      .default('pl'),
  }),
  body: z.string().min(1),
  async handle({ body, query, providers }) {
    return { text: await providers.speech.transcribe(Buffer.from(body, 'base64'), query.mime, query.lang) }
  },
})
