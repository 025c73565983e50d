import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { emptyQuickCalendar } from '@/leads/emptyForms'
import type { Root } from '../root'
import QuickCalendar from './quickCalendar'

vi.mock('@/platform/dictation')

test.each([
  ['whoever stands in', 'Ewa@x.pl', true, true],
  ['whoever stood in', 'ewa@x.pl', false, false],
  ['another colleague', 'jan@x.pl', true, false],
])("whether a client's appointment with his adviser is moved by %s", (_, supporterEmail, isSupportActive, mayMove) => {
  const root = {
    user: { uid: 'ewa', email: 'ewa@x.pl', orgId: 'biuro' },
    quickCalendarData: {
      ...emptyQuickCalendar,
      type: 'client',
      leadId: 'sobol',
      meetingId: 'm1',
      user: 'anna@x.pl',
      date: '2099-03-02',
      time: '12:00',
    },
    leads: [{ id: 'sobol', agentEmail: 'anna@x.pl', isSupportActive, supporterEmail }],
    allUsersDisplayList: [],
    crmUsers: [],
    myAssistants: [],
    takenTime: [],
    canEditCalendarEntry: () => false,
    getDisplayName: (email: string) => email,
  } as unknown as Root
  render(<QuickCalendar root={root} />)

  expect(screen.queryByRole('button', { name: 'Zapisz Zmiany' }) !== null).toBe(mayMove)
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'Od' }).matches(':disabled')).toBe(!mayMove)
})
