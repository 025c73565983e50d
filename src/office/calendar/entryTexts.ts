import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'

interface EntryTexts {
  label: string
  topic: string
  /** With its end, since the entry stands only where it starts. */
  when: string
}

/** Who or what stands in the calendar, and of what kind it is. Somebody's own entry has no client, but what he wrote. */
export function entryTexts({ kind, label, topic, notes, time, meeting }: OfficeCalendarEntry): EntryTexts {
  const { endTime = '' } = meeting
  return {
    label: kind === 'private' ? notes || meetingTypeLabel(label) : label,
    topic: meetingTypeLabel(topic),
    when: time && endTime > time ? `${time} → ${endTime}` : time,
  }
}
