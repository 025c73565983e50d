import type { CalendarItem } from '@/core/records/calendar'
import type { Root } from '../root'

/** Opens the trainer's briefing for a meeting with a client. Other calendar entries have none. */
export function openBriefing(root: Root, meeting: CalendarItem): void {
  if (!meeting.leadId) return
  const lead = root.openedLeads[meeting.leadId] ?? root.leads.find(({ id }) => id === meeting.leadId)
  if (lead) root.setMeetingBriefingModal({ meeting, lead: root.maskLead(lead) })
}
