import { openMeetings } from '@/core/leads/leadMeetings'
import { leadDisplayName } from '@/core/leads/leadNames'
import type { GlobalEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import { entryTitle, isOwnCalendar } from './appointments'
import type { Batch, Intent } from './batch'

export const readSchedule: Intent = (batch, payload) => {
  const day = payload.date || batch.today
  const entries = batch.globalEvents
    .filter(({ date, endDate }) => date === day || (date < day && day <= (endDate ?? '')))
    .map((entry) => ({ title: shownTitle(batch, entry), time: entry.time || '?' }))
  const meetings = batch.leads.flatMap((lead) =>
    openMeetings(lead)
      .filter(({ date }) => date === day)
      .map(({ time }) => ({ title: meetingTitle(lead), time: time || '?' })),
  )
  const events = [...entries, ...meetings].sort((a, b) => a.time.localeCompare(b.time))
  batch.setScheduleModalData({ date: day, isToday: day === batch.today, events })
  return { isDone: events.length > 0 }
}

/** A manager has the whole office's entries, but their titles are not for him. */
function shownTitle(batch: Batch, entry: GlobalEvent): string {
  const { email } = batch.user
  const isHis = entry.user === email || entry.participants?.includes(email)
  const isReadable = isHis || (isOwnCalendar(batch, entry.user) && !entry.hideFromSecretariat)
  return isReadable ? entryTitle(entry) : `🔒 ${translate('calendar.reservedTime')}`
}

function meetingTitle(lead: Lead): string {
  return `${translate('quickCapture.meeting')}: ${leadDisplayName(lead) || translate('quickCapture.client')}`
}
