import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'

/** Who or what stands in the calendar, and what it is about. Somebody's own entry has no client but a note. */
export function entryTexts({ kind, label, topic, notes }: OfficeCalendarEntry): { label: string; topic: string } {
  const shownTopic = meetingTypeLabel(topic)
  return kind === 'private'
    ? { label: meetingTypeLabel(label), topic: notes || shownTopic }
    : { label, topic: shownTopic }
}
