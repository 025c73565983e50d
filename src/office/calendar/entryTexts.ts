import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { type Translate, translate } from '@/core/texts/text'
import { timeSpanMinutes } from '@/core/time/timeOfDay'
import type { OfficeCalendarEntry } from '@/secretariat/agendas'
import type { OfficeDay, OfficeSlot } from './calendarGrid'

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
    when: timeSpanMinutes(time, endTime) ? `${time} → ${endTime}` : time,
  }
}

/** Why a slot cannot be booked. `t` speaks for the calendar's panel. */
export function takenText({ isClosed }: OfficeDay, { running }: OfficeSlot, t: Translate): string {
  if (isClosed) return t('nieobecnoscNieUmawiajNaTenDzien')
  const labels = running.map((entry) => entryTexts(entry).label)
  return labels.length > 0 ? t('zajeteOd', { co: labels.join(', ') }) : translate('blokadyKalendarza.bezZaproszen')
}
