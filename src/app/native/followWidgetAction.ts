import { isIsoDay, localNoon } from '@/core/time/days'
import { localDateKey } from '@/core/time/today'
import type { WidgetAction } from '@/platform/native/widgets'
import { openNewCalendarEntry } from '../handlers/calendarHandlers'
import { begin } from '../navigation/trail'
import type { Root } from '../root'

export function followWidgetAction(root: Root, { action, date, hour, leadId }: WidgetAction): void {
  switch (action) {
    case 'open_day':
    case 'open_event':
      return openDay(root, date)
    case 'add_event':
      return startEntry(root, date || localDateKey(), hour)
    case 'open_note':
      return root.setTrail(begin({ view: 'notes' }))
    case 'new_note':
      root.setAutoNewNote(true)
      return root.setTrail(begin({ view: 'notes' }))
    case 'open_lead':
      if (leadId) void root.navigateToLead(leadId)
      return
    case 'voice_note':
      return root.setIsQuickCaptureOpen(true)
  }
}

function openDay(root: Root, date: string | undefined): void {
  if (!isIsoDay(date)) return
  root.setCurrentDate(localNoon(date))
  root.setCalendarMode('day')
  root.setTrail(begin({ view: 'calendar' }))
}

function startEntry(root: Root, date: string, hour: WidgetAction['hour']): void {
  const wholeHour = Number.parseInt(String(hour), 10)
  openNewCalendarEntry(root, date, wholeHour >= 0 ? `${String(wholeHour).padStart(2, '0')}:00` : undefined)
}
