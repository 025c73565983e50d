import { expect, test, vi } from 'vitest'
import { emptyQuickCalendar } from '@/leads/emptyForms'
import type { Root } from '../root'
import { followWidgetAction } from './followWidgetAction'

test.each([
  [8, '08:00'],
  ['0', '00:00'],
  [-1, '10:00'],
  [undefined, '10:00'],
])('a new entry from the widget at hour %s starts at %s', (hour, time) => {
  let form = { ...emptyQuickCalendar, eventId: 'edited before' as string | null }
  const root = {
    setQuickCalendarData: (opened: typeof form) => (form = opened),
    setIsQuickCalendarModalOpen: vi.fn(),
  }

  followWidgetAction(root as unknown as Root, { action: 'add_event', date: '2026-12-28', hour })

  expect(form).toMatchObject({ date: '2026-12-28', time, eventId: null })
  expect(root.setIsQuickCalendarModalOpen).toHaveBeenCalledWith(true)
})
