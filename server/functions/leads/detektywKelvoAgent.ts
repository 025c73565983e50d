import { z } from 'zod'
import { DEFAULT_LANGUAGE, SUPPORTED_LANGUAGES } from '@/core/texts/languages'
import { mayReadLead } from '../../access/leadRights'
import { leadFor } from '../frame/leadFor'
import { serverFunction } from '../frame/serverFunction'
import { perDay } from '../frame/throttle'
import { investigate } from './detektywKelvoAgent/investigate'

const clue = z
  .union([z.string(), z.number()])
  .nullish()
  .transform((value) =>
    String(value ?? '')
      .trim()
      .slice(0, 200),
  )

/** Stores nothing: the page keeps the report on the lead. */
export default serverFunction({
  caller: 'signed-in',
  aiSwitch: 'detektyw',
  throttle: perDay('LIMIT_RESEARCH_PER_DAY'),
  body: z.object({
    leadId: z.string().min(1),
    name: clue,
    email: clue,
    phone: clue,
    nip: clue,
    likelyCity: clue,
    clientAge: clue,
    region: clue,
    profession: clue,
    language: z.enum(SUPPORTED_LANGUAGES).catch(DEFAULT_LANGUAGE),
  }),
  async handle(call) {
    const { companyName } = await leadFor(call, mayReadLead)
    const { leadId: _leadId, ...known } = call.body
    return investigate(call.providers, { ...known, companyName: clue.parse(companyName) }, call.signal)
  },
})
