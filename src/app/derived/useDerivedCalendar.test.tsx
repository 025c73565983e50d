import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { minutaMs } from '@/core/time/days'
import { withLeadDefaults } from '@/core/records/lead'
import { useNow } from '@/ui/useNow'
import { dayPlanOf } from './dayPlan'
import { useDerivedCalendar } from './derivedCalendar'

vi.mock('./dayPlan', { spy: true })

type Sources = Omit<Parameters<typeof useDerivedCalendar>[0], 'now'>

const useCalendar = (sources: Sources) => useDerivedCalendar({ ...sources, now: useNow() })

const email = 'me@biuro.pl'

function leadsWithCallAt(time: string) {
  const meetings = [{ id: 'call', date: '2026-03-05', time }]
  const leads = [withLeadDefaults({ id: 'sobol', agentEmail: email, meetings })]
  return { leads, currentLeads: leads }
}

const sources: Sources = {
  ...leadsWithCallAt('10:00'),
  uid: 'me',
  email,
  orgId: 'biuro',
  actingAs: null,
  widziCaleBiuro: false,
  viewAllCalendars: false,
  isActuallyAdminMode: false,
  selectedAgentFilter: 'all',
  maskLead: (lead) => lead,
  globalEvents: [],
  zajetoscZespolu: [],
  crmUsers: [],
  absences: [],
  voiceTasks: [],
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-05T09:59:30+01:00') })
  vi.mocked(dayPlanOf).mockClear()
})
afterEach(() => vi.useRealTimers())

test('the day plan is computed once per change of its input, and never for drawing again', () => {
  const { result, rerender } = renderHook(useCalendar, { initialProps: sources })
  const first = result.current.taskPlan
  rerender({ ...sources })
  expect(result.current.taskPlan).toBe(first)
  expect(dayPlanOf).toHaveBeenCalledTimes(1)

  const changed = { ...sources, ...leadsWithCallAt('12:00') }
  rerender(changed)
  rerender({ ...changed })
  expect(result.current.taskPlan.today).toMatchObject([{ time: '12:00' }])
  expect(dayPlanOf).toHaveBeenCalledTimes(2)
})

test('a call turns overdue as its time passes, without the leads being walked again', () => {
  const { result } = renderHook(useCalendar, { initialProps: sources })
  const { getAllMeetings, taskPlan } = result.current
  expect(taskPlan.overdue).toEqual([])

  act(() => void vi.advanceTimersByTime(minutaMs))
  expect(result.current.taskPlan).toMatchObject({ overdue: [{ id: 'call' }], today: [] })
  expect(result.current.getAllMeetings).toBe(getAllMeetings)
})
