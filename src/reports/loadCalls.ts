import { toLowerTrimmed } from '@/core/emails'
import { callEventsCollection } from '@/core/paths'
import type { CallEvent } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { type Database, readLongList, where } from '@/platform/database'
import type { Stored } from '@/core/database/documents'

const peopleInRead = 10

/** The logged calls of these people since that moment. It fails when any part of them cannot be read. */
export async function loadCalls(
  db: Database,
  { orgId, emails, since }: { orgId: string; emails: readonly (string | null | undefined)[]; since: number },
): Promise<Stored<CallEvent>[]> {
  const people = [...new Set(emails.map(toLowerTrimmed).filter(Boolean))].sort()
  const groups = Array.from({ length: Math.ceil(people.length / peopleInRead) }, (_, group) =>
    people.slice(group * peopleInRead, (group + 1) * peopleInRead),
  )
  const lists = await Promise.all(
    groups.map((group) =>
      readLongList<CallEvent>(
        db,
        [callEventsCollection],
        [where('orgId', '==', orgId), where('agentEmail', 'in', group), where('timestamp', '>=', nowIso(since))],
      ),
    ),
  )
  return lists.flat()
}
