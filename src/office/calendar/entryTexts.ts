import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'

/** Who or what stands in the calendar, and of what kind it is. Somebody's own entry has no client, but what he wrote. */
export function entryTexts({ kind, label, topic, notes }: OfficeCalendarEntry): { label: string; topic: string } {
  return { label: kind === 'private' ? notes || meetingTypeLabel(label) : label, topic: meetingTypeLabel(topic) }
}
