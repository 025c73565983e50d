import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { HardDeadline } from '@/core/records/hardDeadline'
import { addDaysIso } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import { useOwnMatters } from './useOwnMatters'

const deadlines: Partial<HardDeadline>[] = []
vi.mock('@/secretariat/officeLists', () => ({
  useHardDeadlines: () => ({ records: deadlines }),
  useOfficeDocuments: () => ({ records: [] }),
  useMeetingPolls: () => ({ records: [] }),
}))

test.each([
  ['of his own', {}, 9, true],
  ['of a claim', { szkodaId: 's' }, 9, false],
  ['of a claim that is due', { szkodaId: 's' }, 0, true],
  ['of a claim that was kept', { szkodaId: 's', status: 'done' as const }, 0, false],
])('a deadline %s opens "Biuro" to an adviser without an assistant, %j in %i days: %s', (_which, said, days, opens) => {
  deadlines.splice(0, 1, { status: 'active', date: addDaysIso(warsawToday(), days), ...said })
  expect(renderHook(() => useOwnMatters('jan', 'biuro')).result.current).toBe(opens)
})
