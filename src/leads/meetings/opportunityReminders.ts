import { newId } from '@/core/ids'
import { dateFormat } from '@/core/intlFormats'
import { lifeFactText } from '@/core/leads/lifeFacts'
import { type OpportunityReminder, opportunityText, planOpportunityReminders } from '@/core/leads/opportunities'
import { monthStart } from '@/core/time/periods'
import { getSoldCategories } from '@/core/policies/policyCategories'
import { getPolicyLines } from '@/core/policies/policyLines'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { intlLocale, translate } from '@/core/text'
import type { MeetingsChange } from './updateLeadMeetings'

const monthAndYear = dateFormat({ month: 'long', year: 'numeric' })

/** The lead's meetings with a call for every dated opportunity that has none yet, and how many those are. */
export function withOpportunityReminders(
  lead: LeadFields,
  owner: Pick<UserProfile, 'email' | 'rowPreferences'>,
  now = new Date(),
): MeetingsChange & { count: number } {
  const profile = lead.lifeProfile ?? {}
  const due = planOpportunityReminders(
    profile.facts,
    getPolicyLines(lead, now).flatMap(({ id, active }) => (active ? id : [])),
    profile.opportunities,
    getSoldCategories(owner.rowPreferences),
    profile.reminded,
    (fact) => lifeFactText(fact, now),
    now,
  )
  const meetings = [...(lead.meetings ?? [])]
  const reminded = { ...profile.reminded }
  for (const reminder of due) {
    const term = { date: reminder.date, notes: reminderText(reminder) }
    const place = meetings.findIndex(({ oppKey, completed }) => oppKey === reminder.key && !completed)
    if (place === -1) meetings.push({ ...reminderCall(reminder.key, owner.email, now), ...term })
    else meetings[place] = { ...meetings[place], ...term, editedAt: now.toISOString() }
    reminded[reminder.key] = reminder.mark
  }
  return { meetings, count: due.length, extra: due.length > 0 ? { lifeProfile: { ...profile, reminded } } : {} }
}

function reminderText(reminder: OpportunityReminder): string {
  const text = `💡 ${translate('lifeProfile.oppReminder')}: ${opportunityText(reminder)}`
  if (!reminder.when) return text
  const date = monthAndYear(intlLocale()).format(monthStart(reminder.when))
  return `${text} (${translate('lifeProfile.oppPlanned', { date })})`
}

function reminderCall(oppKey: string, user: string, now: Date): LeadMeeting {
  return {
    id: newId(),
    time: '10:00',
    endTime: '10:10',
    topic: 'Telefon',
    reminderMinutes: 15,
    reminderMinutes2: 0,
    reminderNote2: '',
    user,
    completed: false,
    createdAt: now.toISOString(),
    oppKey,
    source: 'opportunity',
  }
}
