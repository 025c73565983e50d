import type { Writer } from '@/core/database/documents'
import { minutaMs } from '@/core/time/days'
import type { Follower } from '../../database/contract'
import type { Services } from '../../services'

/** Servers that share a database may differ by so much. */
export const clockErrorMs = 5 * minutaMs
/** What a server has begun, no other begins meanwhile. */
export const claimMs = 10 * minutaMs
/** Then the work itself is taken for the cause. */
export const mostTimesKilled = 2

interface Timed {
  now: Date
  /** Whole days since a daily job was last done: on none of them was there a server, or it was killed during the job. */
  daysMissed?: number
  /** When the job last ran, the clock was ahead by more than `clockErrorMs`. */
  wasClockAhead?: boolean
}

interface Queued<Payload> {
  now: Date
  payload: Payload
  /** The uid of whoever caused it, if anybody did. */
  account?: string
  /** Since when an outside service has not taken it. */
  failingSince?: number
  /** It is given up because an earlier state was restored: it may have been done since. */
  wasRestored?: boolean
}

/** A job may start in three ways, and one job may use several. */
export interface Job<Payload = unknown> {
  /** Inside the transaction of a write. */
  followers?: readonly Follower<object>[]

  /** By time: `run` is called on one of the servers; what was missed while all were down is made up once. */
  every?: { minutes: number }
  /** `HH:MM` in Warsaw, daily. */
  at?: readonly string[]
  /**
   * When its server was killed during it, it is run again: it may not tell anybody twice. What it gives back is written
   * last, together with the note that the job is done, and so once.
   */
  run?(context: Services & Timed): Promise<((last: Writer) => void) | void>

  /** Its queued work may take minutes: what else is due does not wait for it. */
  isSlow?: boolean
  /** What an outside service cannot take for now waits for three days, and what it refuses is given up at once. */
  isMessage?: boolean
  /** Its queued work tells people something, as every `isMessage` does: it is not done days late, nor after a restore. */
  tellsPeople?: true
  /**
   * After the write that called `enqueue`. It is repeated when it throws or its server dies. When it has to wait, it
   * gives the time at which to go on.
   */
  work?(context: Services & Queued<Payload>): Promise<number | void>
  /** Says so in the record that waits for the work. It has failed ten times, or the process was killed during it twice. */
  giveUp?(context: Services & Queued<Payload>): Promise<void>
}

export function sendsMessages(job: Job | undefined): boolean {
  return !!job?.isMessage || !!job?.tellsPeople
}

/** The default export of `server/jobs/<name>.ts`. */
export function job<Payload = unknown>(description: Job<Payload>): Job<Payload> {
  return description
}
