import { minutaMs } from '@/core/time/days'
import { meetingReminderMinutes, meetingTimestamp } from '@/core/leads/leadMeetings'
import type { Appointment } from '@/core/records/calendar'
import { intlLocale, type Translate } from '@/core/texts/text'
import { addLocalDays, localDateKey } from '@/core/time/today'

const advanceKeys: Record<number, string | undefined> = {
  5: 'leadRow.reminder5min',
  30: 'leadRow.reminder30min',
  60: 'leadRow.reminder1h',
  120: 'leadRow.reminder2h',
  300: 'leadRow.reminder5h',
  1440: 'leadRow.reminder1d',
  2880: 'leadRow.reminder2d',
}

/** When the agent will be reminded of a task: by the usual advance, else by the moment. */
export function reminderText(task: Appointment, t: Translate, now = new Date()): string {
  const minutes = Number(task.reminderMinutes ?? meetingReminderMinutes)
  if (minutes === 15) return t('leadRow.reminder15before')
  if (minutes === 0) return t('leadRow.reminderOnTime')
  const advanceKey = advanceKeys[minutes]
  if (advanceKey) return t('leadRow.reminderPrefix') + t(advanceKey)

  const moment = new Date(meetingTimestamp(task) - minutes * minutaMs)
  if (!task.time || Number.isNaN(moment.getTime())) return t('leadRow.reminderCustom')

  const time = moment.toLocaleTimeString(intlLocale(), { hour: '2-digit', minute: '2-digit' })
  const day = localDateKey(moment)
  if (day === localDateKey(now)) return t('leadRow.reminderToday', { time })
  if (day === localDateKey(addLocalDays(now, 1))) return t('leadRow.reminderTomorrow', { time })
  return t('leadRow.reminderAt', {
    time,
    date: moment.toLocaleDateString(intlLocale(), { day: '2-digit', month: '2-digit' }),
  })
}
