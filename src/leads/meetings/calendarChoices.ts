// What the quick calendar window and the meeting window offer.
import type { Recurrence } from '@/core/records/calendar'
import type { Translate } from '@/core/texts/text'
import type { Option } from '@/ui/option'

export const itemColors = [
  { color: '#3b82f6', nameKey: 'sek.kolory.niebieski' },
  { color: '#eab308', nameKey: 'sek.kolory.zolty' },
  { color: '#15803d', nameKey: 'sek.kolory.zielony' },
  { color: '#a855f7', nameKey: 'sek.kolory.fiolet' },
  { color: '#ef4444', nameKey: 'sek.kolory.czerwony' },
  { color: '#f97316', nameKey: 'sek.kolory.pomarancz' },
  { color: '#ec4899', nameKey: 'sek.kolory.roz' },
  { color: '#14b8a6', nameKey: 'sek.kolory.turkus' },
  { color: '#94a3b8', nameKey: 'sek.kolory.szary' },
  { color: '#1e293b', nameKey: 'sek.kolory.czarny' },
]

/** Text keys by the minutes before the start. */
type ReminderChoices = Readonly<Record<number, string>>

export const mainReminders: ReminderChoices = {
  0: 'app.reminderNone',
  5: 'app.reminder5min',
  15: 'app.reminder15min',
  30: 'app.reminder30min',
  60: 'app.reminder1h',
  120: 'app.reminder2h',
  1440: 'app.reminder1day',
  2880: 'app.reminder2days',
}

export const extraReminders: ReminderChoices = {
  0: 'app.reminderNoneExtra',
  15: 'app.reminder15min',
  60: 'app.reminder1h',
  180: 'app.reminder3h',
  1440: 'app.reminder1day',
  2880: 'app.reminder2days',
  10080: 'app.reminder1week',
}

/** A value outside the list, such as one that was dictated, is offered too. */
export function reminderOptions(choices: ReminderChoices, chosen: number, t: Translate): Option<number>[] {
  const options = Object.entries(choices).map(([minutes, key]) => ({ value: Number(minutes), label: t(key) }))
  return chosen in choices ? options : [...options, { value: chosen, label: t('app.reminderCustom', { min: chosen }) }]
}

export function recurrenceOptions(t: Translate): Option<Recurrence>[] {
  return [
    { value: 'none', label: t('app.calendarOnce') },
    { value: 'weekly', label: t('app.calendarWeekly') },
    { value: 'biweekly', label: t('app.calendarBiweekly') },
    { value: 'monthly', label: t('app.calendarMonthly') },
  ]
}
