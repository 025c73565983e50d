// All that is known to take people's time. Whether it keeps somebody from an appointment, `core/time/takenTime` says.
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { openMeetings } from '@/core/leads/leadMeetings'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { GlobalEvent, TeamOccupancy } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import type { Absence } from '@/core/records/office'
import { translate, translateStoredValue } from '@/core/texts/text'
import { absenceAsTaking, type Taking } from '@/core/time/takenTime'
import { oncePerLead } from '../oncePerLead'

export interface TakenTerm extends Taking {
  id?: string
  title?: string
  topic?: string
  notes?: string
  leadId?: string | null
  /** Why the person is away, as the absence stores it. */
  absenceKind?: string
}

/** What a question about a clash calls it. */
export function takenLabel({ title, topic, notes, leadId, absenceKind }: TakenTerm): string {
  if (absenceKind) return translateStoredValue(absenceKind)
  return (!leadId && (title || notes)) || (topic ? meetingTypeLabel(topic) : translate('calendar.reservedTime'))
}

interface Sources {
  leads: readonly Lead[]
  globalEvents: readonly Stored<GlobalEvent>[]
  zajetoscZespolu: readonly Stored<TeamOccupancy>[]
  absences: readonly Absence[]
}

export function takenTerms({ leads, globalEvents, zajetoscZespolu, absences }: Sources): TakenTerm[] {
  return [
    ...leads.flatMap(termsOf),
    ...reservedTime(zajetoscZespolu, leads),
    ...globalEvents,
    ...absences.map((absence) => ({ ...absenceAsTaking(absence), absenceKind: absence.kind })),
  ]
}

const termsOf = oncePerLead((lead: Lead): TakenTerm[] =>
  lead.deleted
    ? []
    : openMeetings(lead).map((meeting) => ({ ...meeting, leadId: lead.id, user: meeting.user || lead.agentEmail })),
)

/** The time that clients take whom the viewer may not know of, as nameless entries of the calendar. */
export function reservedTime(occupancy: readonly Stored<TeamOccupancy>[], leads: readonly Lead[]) {
  const known = new Set(leads.map(({ id }) => id))
  return occupancy
    .filter(({ id }) => !known.has(id))
    .flatMap(({ id, agentEmail, terminy = [] }) =>
      terminy.map((term, place) => ({
        id: term.id ?? `${id}_${place}`,
        date: term.date ?? '',
        time: term.time,
        endTime: term.endTime,
        user: toLowerTrimmed(term.user || agentEmail),
        hideFromSecretariat: true,
        _rodoBusy: true,
      })),
    )
}
