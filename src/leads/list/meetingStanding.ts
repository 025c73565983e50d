import { isOwnLead } from '@/core/leads/leadAccess'
import { hasPassed, nextOpenMeeting, openMeetings } from '@/core/leads/leadMeetings'
import type { Appointment } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'

interface Viewer {
  email: string
  isActuallyAdminMode: boolean
  selectedAgentFilter: string
}

/** A lead's next and overdue meeting. Without a list of meetings the index's summaries stand in. */
export function meetingStanding(lead: LoadedLead, viewer: Viewer, now = new Date()) {
  const { isActuallyAdminMode, selectedAgentFilter } = viewer
  const hasList = lead.meetings.length > 0
  const isHisConcern = isActuallyAdminMode || isOwnLead(lead, viewer)
  const isLate = (meeting: Appointment) => !!meeting.time && hasPassed(meeting, now)
  const overdueMeeting = hasList
    ? (isHisConcern && openMeetings(lead).find(isLate)) || null
    : timed(lead.overdueMeeting)
  // The list of a whole office would be red from top to bottom.
  const seesEverybody = isActuallyAdminMode && selectedAgentFilter === 'all'

  return {
    nextMeeting: hasList ? nextOpenMeeting(lead) : timed(lead.nextMeeting),
    overdueMeeting,
    isLeadOverdue: overdueMeeting !== null && !lead.deleted && !seesEverybody,
  }
}

function timed(meeting: Appointment | null | undefined): Appointment | null {
  return meeting?.time ? meeting : null
}
