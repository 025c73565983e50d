import type { Stored } from '@/core/database/documents'
import { dataPath, globalCalendarCollection } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import { isRealOfficeId } from '@/core/people/roles'
import { anyOf, where } from '@/platform/database'
import { useList } from '@/ui/useLive'

interface Viewer {
  email: string
  orgId: string
  widziCaleBiuro: boolean
  servedBossCalendarEmails: readonly string[]
}

const marked = new WeakMap<object, Stored<GlobalEvent>>()

function asGlobalEvent(record: Stored<GlobalEvent>): Stored<GlobalEvent> {
  const event = marked.get(record) ?? { ...record, isGlobalEvent: true }
  marked.set(record, event)
  return event
}

/** The calendar entries that belong to no lead: own ones, invitations, the served advisers' with their invitations, and a manager's office. */
export function useGlobalEvents({ email, orgId, widziCaleBiuro, servedBossCalendarEmails }: Viewer) {
  const { records, isComplete } = useList<GlobalEvent>(dataPath(globalCalendarCollection), [
    anyOf(
      where('user', '==', email),
      where('participants', 'array-contains', email),
      ...(widziCaleBiuro && isRealOfficeId(orgId) ? [where('orgId', '==', orgId)] : []),
      ...(servedBossCalendarEmails.length > 0 ? [where('user', 'in', servedBossCalendarEmails)] : []),
      ...servedBossCalendarEmails.map((email) => where('participants', 'array-contains', email)),
    ),
  ])
  return { globalEvents: records.map(asGlobalEvent), areEntriesHere: isComplete }
}
