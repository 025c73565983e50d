import { dataPL, termText } from '@/core/time/formatDates'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPermissions } from '@/core/leads/leadPermissions'
import { translate } from '@/core/texts/text'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { removeCalendarEntry } from '@/leads/meetings/calendarEntries'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import { db } from '@/platform/database'
import { appointmentNotFound, appointmentsMeant, entryTitle, likeliest, ownOpenEntries } from './appointments'
import type { Batch, Intent, Outcome } from './batch'
import { beyondAccess } from './refusals'
import { clientNotFound } from './ustalKlientaAkcji'

/** The yes holds for the appointment that the question named, and for no other. */
export const cancelMeeting: Intent = (batch, payload, { __confirmed, __target: target }) => {
  if (!__confirmed || !target) return propose(batch, payload)
  return target.leadId ? removeMeeting(batch, target.leadId, target.id) : removeEntry(batch, target.id)
}

async function propose(batch: Batch, payload: VoicePayload): Promise<Outcome> {
  const meant = await appointmentsMeant(batch, payload, translate('sek.wykonajAkcjeGlosowe.odwolacTermin'))
  if (!meant) return clientNotFound(payload)
  const { found } = likeliest(batch, meant.candidates, payload)
  if (!found) return appointmentNotFound()
  const { lead, term } = found
  if (lead) {
    if (!leadPermissions(batch, lead).meetings) return beyondAccess(lead)
    const values = { name: leadDisplayName(lead), date: dataPL(term.date), time: term.time ?? '' }
    return {
      question: translate('quickCapture.confirmCancelMeeting', values),
      target: { id: term.id, leadId: lead.id },
    }
  }
  const values = { title: entryTitle(term), date: termText(term) }
  return { question: translate('quickCapture.confirmCancelEvent', values), target: { id: term.id } }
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
  await removeCalendarEntry(db, entryId, entry)
  return {
    isDone: true,
    isFinal: true,
    line: `🗑️ ${translate('quickCapture.toastEventCancelled', { title: entryTitle(entry) })}`,
  }
}
