import { toLowerTrimmed } from '@/core/contact/emails'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'

/** In whose calendars a client's appointment stands: also that of the colleague to whom he is lent. */
export function peopleAt({ user, participants }: LeadMeeting, lead: LeadFields | null | undefined): string[] {
  // Clients write what they like into a record.
  const people: unknown[] = [user || lead?.agentEmail, participants].flat()
  return people.map((person) => (typeof person === 'string' ? toLowerTrimmed(person) : '')).filter(Boolean)
}
