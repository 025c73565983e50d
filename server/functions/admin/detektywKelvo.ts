/*
 * Passes up to five short clues to `investigate`, with the other details blank and the language
 * fixed, within a daily limit.
 */
import { z } from 'zod'
import { investigate } from '../leads/detektywKelvoAgent/investigate'
import { perDay } from '../frame/throttle'
import { serverFunction } from '../frame/serverFunction'

/**
 * Trimmed before its length is checked; a clue left out becomes an empty string.
 */
const clue = z.string().trim().max(200).default('')

/** Public traces of a person who is no client yet. */
export default serverFunction({
  caller: 'super-admin',
  aiSwitch: 'detektyw',
  throttle: perDay('LIMIT_RESEARCH_PER_DAY'),
  body: z.object({ name: clue, email: clue, phone: clue, nip: clue, likelyCity: clue }),
  handle: ({ body, providers, signal }) =>
    investigate(
      providers,
      { ...body, companyName: '', clientAge: '', region: '', profession: '', language: 'pl' },
      signal,
    ),
})
