// How much one person may have sent to others in a day, whichever function or job sends it. Campaigns, recruitment and
// invitations have counts of their own.
import { msPerDay } from '@/core/time/days'
import type { Counters, Verdict } from './counters'
import type { Settings } from './settings'

export interface Counting {
  counters: Counters
  settings: Settings
}

const limits = {
  letters: 'LIMIT_LETTERS_PER_DAY',
  /** What the sender does not pay for. */
  'free-sms': 'LIMIT_FREE_SMS_PER_DAY',
  pushes: 'LIMIT_PUSHES_PER_DAY',
} as const

export type Sending = keyof typeof limits

/** For `sendNow`, which counts and gives back by itself. */
export const sendingBy = (uid: string, kind: Sending) =>
  [[kind, uid], { limit: limits[kind], windowMs: msPerDay }] as const

/** Gives back what could not be sent. */
export function refundSending({ counters }: Pick<Counting, 'counters'>, kind: Sending, uid: string): Promise<void> {
  return counters.refund([kind, uid])
}

/** Counts one more. */
export function countSending({ counters, settings }: Counting, kind: Sending, uid: string): Promise<Verdict> {
  return counters.take([kind, uid], { limit: settings[limits[kind]], windowMs: msPerDay })
}
