import { meetingReminderMinutes } from '@/core/leads/leadMeetings'
import type { CalendarItem } from '@/core/records/calendar'
import { emptyQuickCalendar, type QuickCalendarForm } from '../emptyForms'

/** What the window for one item of the calendar starts with. */
export function formOf(item: CalendarItem): QuickCalendarForm {
  const form = {
    ...emptyQuickCalendar,
    date: item.date ?? '',
    time: item.time ?? '',
    endTime: item.endTime ?? '',
    content: item.notes ?? '',
    shown: item,
    color: item.color ?? null,
    user: item.user ?? '',
    reminderMinutes: item.reminderMinutes ?? (item.isGlobalEvent ? 0 : meetingReminderMinutes),
    reminderMinutes2: item.reminderMinutes2 ?? 0,
    reminderNote2: item.reminderNote2 ?? '',
  }
  if (!item.isGlobalEvent) {
    return { ...form, type: 'client', meetingId: item.id, leadId: item.leadId ?? null, leadName: item.leadName }
  }
  return {
    ...form,
    eventId: item.id,
    endDate: item.endDate ?? '',
    participants: item.participants ?? [],
    rodzaj: item.rodzaj === 'sluzbowe' ? 'sluzbowe' : 'ogolne',
    hideFromSecretariat: !!item.hideFromSecretariat,
  }
}
