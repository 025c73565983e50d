import { toLowerTrimmed } from '@/core/contact/emails'
import { callEventsCollection } from '@/core/database/paths'
import type { CallEvent } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { type Database, readLongList, where } from '@/platform/database'
import type { Condition, Stored } from '@/core/database/documents'

const peopleInRead = 10

interface CallRequest {
  orgId: string
  since: number
  /** Left out, the calls are the whole office's, also those of people who have left it. */
  emails?: readonly (string | null | undefined)[]
}

/** The logged calls since that moment. It fails when any part of them cannot be read. */
export async function loadCalls(db: Database, { orgId, emails, since }: CallRequest): Promise<Stored<CallEvent>[]> {
  const read = (...ofPeople: Condition[]) =>
    readLongList<CallEvent>(
      db,
      [callEventsCollection],
      [where('orgId', '==', orgId), ...ofPeople, where('timestamp', '>=', nowIso(since))],
    )
  if (!emails) return read()
  const people = [...new Set(emails.map(toLowerTrimmed).filter(Boolean))].sort()
  const groups = Array.from({ length: Math.ceil(people.length / peopleInRead) }, (_, group) =>
    people.slice(group * peopleInRead, (group + 1) * peopleInRead),
  )
  return (await Promise.all(groups.map((group) => read(where('agentEmail', 'in', group))))).flat()
}
