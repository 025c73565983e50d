import type { VoicePayload } from '@/core/ai/voiceCommands'
import { addDaysIso } from '@/core/time/days'
import { termText } from '@/core/time/formatDates'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import { translate } from '@/core/texts/text'
import { emptyQuickCalendar } from '@/leads/emptyForms'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { addFollowUp } from '@/leads/meetings/saveMeeting'
import { titleFor } from '../notes/noteText'
import type { Intent } from './batch'
import { beyondAccess } from './refusals'
import { addEntry, withCalendar } from './scheduleEvent'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

/** In so many days, else tomorrow. */
export function withReminderDay({ days, date, time, ...payload }: VoicePayload = {}, today: string): VoicePayload {
  const count = Number.parseInt(days ?? '', 10)
  return { ...payload, date: date || addDaysIso(today, count > 0 ? count : 1), time: time || defaultStartTime }
}

/** An appointment, and no mere task: only that rings on a phone, and a client's goes along when he changes hands. */
export const followUpLater: Intent = async (batch, payload) => {
  const lead = await ustalKlientaAkcji(batch, payload, {
    tytul: translate('sek.wykonajAkcjeGlosowe.oKimPrzypomniec'),
    przyciskNie: translate('sek.wykonajAkcjeGlosowe.bezKlienta'),
  })
  if (lead && !leadPermissions(batch, lead).meetings) return beyondAccess(lead)
  const term = { date: payload.date ?? '', time: payload.time ?? '' }
  const owner = lead ? batch.meetingOwnerForLead(lead) : batch.ownerEmailForNewRecords('calendar')
  const told = `⏰ ${translate('quickCapture.toastFollowUp', { date: termText(term) })}`
  const line = withCalendar(batch, owner, told, lead)

  if (!lead) {
    const title = titleFor(batch.utterance, payload.title)
    await addEntry(batch, title, { ...term, notes: payload.content || title, reminderMinutes: 0 })
    return { isDone: true, line, view: 'calendar', day: term.date }
  }
  const content = payload.content
    ? titleFor(batch.utterance, payload.content)
    : translate('quickCapture.followUpTaskTitle', { name: leadDisplayName(lead) })
  const planned = await addFollowUp(batch, lead.id, { ...emptyQuickCalendar, ...term, content, reminderMinutes: 0 })
  batch.stored.push({ name: `${leadDisplayName(lead)}, ${termText(term)}`, planned })
  return { isDone: true, line, leadId: lead.id }
}
