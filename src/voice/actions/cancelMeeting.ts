import { dataPL } from '@/core/time/formatDates'
import { openMeetings } from '@/core/leads/leadMeetings'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import type { Appointment } from '@/core/records/calendar'
import { translate } from '@/core/text'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { calendarEntryPath } from '@/leads/meetings/calendarEntries'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import { db, deleteDocument } from '@/platform/database'
import { appointmentNotFound, entryTitle, likeliest, ownOpenEntries } from './appointments'
import type { Batch, Intent, Outcome } from './batch'
import { beyondAccess } from './refusals'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

/** The yes holds for the appointment that the question named, and for no other. */
export const cancelMeeting: Intent = (batch, payload, { __confirmed, __target: target }) => {
  if (!__confirmed || !target) return propose(batch, payload)
  return target.leadId ? removeMeeting(batch, target.leadId, target.id) : removeEntry(batch, target.id)
}

async function propose(batch: Batch, payload: VoicePayload): Promise<Outcome> {
  const isMeant = ({ date }: Appointment) => !payload.date || date === payload.date
  const lead = await ustalKlientaAkcji(batch, payload, { tytul: translate('sek.wykonajAkcjeGlosowe.odwolacTermin') })
  const meeting = likeliest(batch, openMeetings(lead).filter(isMeant), ({ topic }) => topic)
  if (lead && meeting) {
    if (!leadPermissions(batch, lead).meetings) return beyondAccess(lead)
    const values = { name: leadDisplayName(lead), date: dataPL(meeting.date), time: meeting.time ?? '' }
    return {
      question: translate('quickCapture.confirmCancelMeeting', values),
      target: { id: meeting.id, leadId: lead.id },
    }
  }

  const entry = likeliest(batch, ownOpenEntries(batch).filter(isMeant), entryTitle)
  if (!entry) return appointmentNotFound()
  const values = { title: entryTitle(entry), date: dataPL(entry.date) }
  return { question: translate('quickCapture.confirmCancelEvent', values), target: { id: entry.id } }
}

async function removeMeeting({ leads }: Batch, leadId: string, meetingId: string): Promise<Outcome> {
  const lead = leads.find(({ id }) => id === leadId)
  if (!lead) return appointmentNotFound()
  const { wasThere } = await updateLeadMeetings(db, leadId, (stored) => {
    const meetings = stored.filter(({ id, completed }) => id !== meetingId || completed)
    return { meetings, wasThere: meetings.length < stored.length }
  })
  if (!wasThere) return appointmentNotFound()
  const line = `🗑️ ${translate('quickCapture.toastMeetingCancelled', { name: leadDisplayName(lead) })}`
  return { isDone: true, isFinal: true, line, leadId }
}

async function removeEntry(batch: Batch, entryId: string): Promise<Outcome> {
  const entry = ownOpenEntries(batch).find(({ id }) => id === entryId)
  if (!entry) return appointmentNotFound()
  await deleteDocument(db, calendarEntryPath(entryId))
  return {
    isDone: true,
    isFinal: true,
    line: `🗑️ ${translate('quickCapture.toastEventCancelled', { title: entryTitle(entry) })}`,
  }
}
