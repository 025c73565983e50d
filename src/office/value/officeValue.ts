/*
 * Reads an adviser's office records and counts from them the time that others saved him and the
 * decisions that wait for him. `readOfficeWork` fetches five kinds of records at once, with the
 * longest window in mind; `officeValue` is then a plain calculation that can be repeated on the
 * same records for another window. The count and the queries bounded by time both take their first
 * day from `firstDay`, so they cut at the same kind of edge.
 */
import type { Stored } from '@/core/database/documents'
import { limitTo, orderBy } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  callEventsCollection,
  mailQueueCollection,
  officeInboundCollection,
  officeTasksCollection,
  secretariatRequestsCollection,
} from '@/core/database/paths'
import type { CallEvent } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import type { InboundContact } from '@/core/records/office'
import type { OfficeTask, SecretariatRequest } from '@/core/records/secretariat'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { type Database, readList, readLongList, where } from '@/platform/database'
import { answerDelays } from '../answerDelays'

/** How long the adviser would have needed for it himself. */
export const minutesPerActivity = { rozmowa: 6, przychodzace: 4, zlecenie: 12, mail: 8 } as const

export interface OfficeWork {
  calls: readonly CallEvent[]
  requests: readonly SecretariatRequest[]
  tasks: readonly OfficeTask[]
  contacts: readonly InboundContact[]
  mails: readonly MailQueueItem[]
}

export interface OfficeValueSummary {
  /** Saved by the work of others. */
  minuty: number
  rozmowy: number
  przychodzace: number
  zlecenia: number
  maile: number
  decyzji: number
  sredniaMs: number | null
  /** The open request that has waited longest. */
  czekaNajdluzej: SecretariatRequest | null
  /**
   * Open requests of any age, not just those of the window.
   */
  otwartych: number
  nieodebrane: number
}

/**
 * A date as text, such as '2026-03-03' for 7 days before 10 March at 08:00, so the first day
 * counts from its beginning.
 */
const firstDay = (days: number, now: number) => nowIso(now - days * msPerDay).slice(0, 10)

/**
 * Takes both text and a timestamp object. Without either it gives empty text, which `isRecent`
 * never accepts.
 */
function queuedAt({ createdAt }: MailQueueItem): string {
  return typeof createdAt === 'string' ? createdAt : (createdAt?.toDate().toISOString() ?? '')
}

/** What the office did for an adviser in so many days, and where it waits for him. */
export function officeValue(work: OfficeWork, email: string, days: number, now = Date.now()): OfficeValueSummary {
  const since = firstDay(days, now)
  // Dates written year first sort correctly as text, so comparing ten characters is enough. A
  // missing time falls out.
  const isRecent = (time: string | null | undefined) => (time ?? '').slice(0, 10) >= since
  // A record with no person is not someone else's: a call without `performedBy` saves nothing, yet
  // a contact without `bossEmail` passes the negated test below and counts.
  const isOther = (person: string | null | undefined) => !!person && toLowerTrimmed(person) !== toLowerTrimmed(email)

  // Kept apart from `rozmowy` because `nieodebrane` counts calls by anyone, the adviser included.
  const calls = work.calls.filter(({ timestamp }) => isRecent(timestamp))
  const rozmowy = calls.filter(({ performedBy }) => isOther(performedBy)).length
  const zlecenia = work.tasks.filter(({ status, doneAt }) => status === 'done' && isRecent(doneAt)).length
  const przychodzace = work.contacts.filter(
    ({ outcome, handledAt, bossEmail }) => outcome === 'handled' && isRecent(handledAt) && !isOther(bossEmail),
  ).length
  const maile = work.mails.filter((mail) => isRecent(queuedAt(mail)) && isOther(mail.createdBy)).length

  // The window goes by the day of asking, so an old request answered today stays out of the
  // average.
  const delays = answerDelays(work.requests.filter(({ createdAt }) => isRecent(createdAt)))
  // Not cut to the window, so a question from months ago still comes first. `toSorted` leaves the
  // caller's array as it was.
  const open = work.requests
    .filter(({ status }) => status === 'open')
    .toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1))

  // Without delays the average is null, since dividing zero by zero would give NaN.
  return {
    minuty:
      rozmowy * minutesPerActivity.rozmowa +
      przychodzace * minutesPerActivity.przychodzace +
      zlecenia * minutesPerActivity.zlecenie +
      maile * minutesPerActivity.mail,
    rozmowy,
    przychodzace,
    zlecenia,
    maile,
    decyzji: delays.length,
    sredniaMs: delays.length > 0 ? delays.reduce((sum, delay) => sum + delay, 0) / delays.length : null,
    czekaNajdluzej: open[0] ?? null,
    otwartych: open.length,
    nieodebrane: calls.filter(({ wynik }) => wynik === 'nieodebral').length,
  }
}

/** The days that the report can look back on. */
export const valueWindows = [7, 30, 90]

const longestWindow = Math.max(...valueWindows)
/**
 * Limit for each kind read through `newest`, which keeps the latest by `createdAt`.
 */
const mostOfAKind = 1000

/**
 * If one read fails the whole promise rejects, so no partial figures come out. Without an `orgId`
 * the contacts are simply empty.
 */
export async function readOfficeWork(
  db: Database,
  { uid, email }: { uid: string; email: string },
  orgId: string,
  now = Date.now(),
): Promise<OfficeWork> {
  function newest<T>(collection: string, owner: string, value: string): Promise<Stored<T>[]> {
    return readList<T>(
      db,
      [collection],
      [where(owner, '==', value), orderBy('createdAt', 'desc'), limitTo(mostOfAKind)],
    )
  }
  // Of these a busy office has more than a thousand within the window.
  function since<T>(days: number, collection: string, owner: string, value: string, time: string) {
    return readLongList<T>(db, [collection], [where(owner, '==', value), where(time, '>=', firstDay(days, now))])
  }
  // Contacts go back 2 * 90 = 180 days: one that came 90 days before it was settled can still fall
  // within the longest window. They are those of the whole organisation, and `officeValue` picks
  // out the adviser's.
  const [calls, requests, tasks, contacts, mails] = await Promise.all([
    since<CallEvent>(longestWindow, callEventsCollection, 'agentEmail', toLowerTrimmed(email), 'timestamp'),
    newest<SecretariatRequest>(secretariatRequestsCollection, 'bossUid', uid),
    newest<OfficeTask>(officeTasksCollection, 'bossUid', uid),
    // A contact can be settled for as long as it is listed, which is 90 days.
    orgId ? since<InboundContact>(2 * longestWindow, officeInboundCollection, 'orgId', orgId, 'createdAt') : [],
    newest<MailQueueItem>(mailQueueCollection, 'agentId', uid),
  ])
  return { calls, requests, tasks, contacts, mails }
}
