import { newId } from '@/core/database/ids'
import type { LeadMeeting } from '@/core/records/lead'
import { addLocalDays, isoDateInDays } from '@/core/time/today'
import type { SampleClient } from '@/core/leads/sampleClients/sampleClient'

const daysBetweenEntries = 3
const policyAgeInDays = 8

/** A sample client as a stored lead. The further down the table, the older its past. */
export function sampleLead(
  client: SampleClient,
  place: number,
  owner: { uid: string; email: string; orgId: string },
  now: Date,
) {
  const { name, phone, email, status, needs, policyType, history, activePolicy } = client

  return {
    name,
    phone,
    email,
    status,
    needs,
    policyType,
    source: 'DEMO',
    history: history.map((entry, step) => ({
      ...entry,
      id: newId(),
      date: addLocalDays(now, -((history.length - step) * daysBetweenEntries + place)).toISOString(),
      user: owner.email,
    })),
    meetings: meetingsOf(client, now),
    ...(activePolicy && { activePolicy: { startDate: isoDateInDays(-policyAgeInDays, now), ...activePolicy } }),
    agentEmail: owner.email.toLowerCase(),
    agentUid: owner.uid,
    orgId: owner.orgId,
    createdAt: now.toISOString(),
    deleted: false,
    isSystemHidden: false,
    isDemo: true,
    documents: [],
  }
}

function meetingsOf(client: SampleClient, now: Date): LeadMeeting[] {
  const { meetingDaysFromNow, meetingTime = '10:00', meetingTopic = '', meetingNotes = '' } = client
  if (meetingDaysFromNow === undefined) return []
  const date = isoDateInDays(meetingDaysFromNow, now)
  return [{ id: 'm1', date, time: meetingTime, topic: meetingTopic, notes: meetingNotes, completed: false }]
}
